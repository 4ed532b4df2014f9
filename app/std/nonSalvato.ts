import { computed, onScopeDispose, ref, shallowReactive, watch } from 'vue'

/** Whoever holds something says here whether it would be lost. */
const custodi = shallowReactive(new Set<() => boolean>())

/** The page is being left on purpose: whoever does so has asked, and nobody is asked again. */
export const congedo = ref(false)

/** Something was written, marked or sent that the server doesn't have yet. */
export const nonSalvato = computed(() => !congedo.value && [...custodi].some((trattiene) => trattiene()))

/** Until the component being set up ends, the page isn't left without a question while this is true. */
export function custodisci(trattiene: () => boolean) {
  custodi.add(trattiene)
  onScopeDispose(() => custodi.delete(trattiene))
}

function chiediPrima(evento: Event) {
  if (nonSalvato.value) evento.preventDefault()
}

// Only while there is something to lose: browsers don't keep a page that always listens to this ready for the way back.
watch(nonSalvato, (si) => (si ? addEventListener : removeEventListener)('beforeunload', chiediPrima))
