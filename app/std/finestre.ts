import { reactive } from 'vue'

/** What is open over a page belongs to its resident, even before anything is typed there. */
export const finestre = reactive({ aperte: 0 })
