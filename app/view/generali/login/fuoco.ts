import type { Directive } from 'vue'

/** Puts the focus on a control when its step appears, once the screen is no longer locked, unless somebody is typing already. */
export const vFuoco: Directive<HTMLElement, boolean | undefined> = {
  mounted: (elemento, { value = true }) =>
    void (value && setTimeout(() => document.activeElement instanceof HTMLInputElement || elemento.focus())),
}
