import { onMounted, shallowRef, watch, type Ref } from 'vue'
import { IN_VOLO, scudoSulDito } from '@/view/zel-utils/finestre/scudo'

/**
 * Keeps a tap from a button that has just taken another one's place: the finger was on its way to the former one. Buttons that
 * have stood still take their taps at once. Each button has its name in `data-ref`; `quali` tells which ones show.
 */
export function usaCalma(gruppo: Ref<HTMLElement | null>, quali: () => string) {
  /** The buttons that stand where they stood, as long as others have just come, moved or gone. */
  const fermi = shallowRef<Set<string> | null>(null)
  let posti = new Map<string, string>()
  let pausa: ReturnType<typeof setTimeout>
  /** The button of the group that was touched last, until the group has changed. */
  let toccato: string | undefined

  function cambiato() {
    const prima = posti
    const pulsanti = [...gruppo.value!.querySelectorAll<HTMLElement>('button')]
    // Offsets know nothing of a slide that is still going on.
    posti = new Map(pulsanti.map((b) => [b.dataset.ref!, [b.offsetLeft, b.offsetTop, b.getAttribute('aria-expanded')].join()]))
    const rimasti = [...posti.keys()].filter((nome) => posti.get(nome) === prima.get(nome) && !inArrivo(nome))
    fermi.value = new Set(rimasti)
    attendi()
    if (toccato && !rimasti.includes(toccato)) scudoSulDito()
    toccato = undefined
  }
  function attendi() {
    clearTimeout(pausa)
    pausa = setTimeout(() => (fermi.value = null), IN_VOLO)
  }
  onMounted(cambiato)
  watch(quali, cambiato, { flush: 'post' })

  const inArrivo = (nome: string | undefined) => fermi.value !== null && !fermi.value.has(nome ?? '')

  return {
    /** Something in the group has just changed. */
    fermi,
    inArrivo,
    /** For the group's `touchstart` and `click`, before any button hears of them. Keys make clicks without a count. */
    trattieni(evento: UIEvent) {
      const pulsante = (evento.target as Element).closest('button')
      toccato = pulsante?.dataset.ref
      if ((evento.type === 'click' && !evento.detail) || !inArrivo(toccato)) return
      // Whoever goes on tapping has not seen the change yet.
      attendi()
      evento.preventDefault()
      evento.stopPropagation()
    },
  }
}
