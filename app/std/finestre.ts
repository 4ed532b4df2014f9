import { reactive } from 'vue'

/** Counts the windows that are open over a page. They belong to its resident, even before anything is typed in them. */
export const finestre = reactive({ aperte: 0 })
