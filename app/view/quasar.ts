import './quasar.css'
import type { App } from 'vue'
import { Quasar } from 'quasar'
import iconSet from 'quasar/icon-set/svg-mdi-v7.js'
import lang from 'quasar/lang/it.js'

/** Gives the running application the widget library, which every screen after the login may use. */
export const installaQuasar = (app: App) => app.use(Quasar, { lang, iconSet })
