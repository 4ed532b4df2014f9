import { ref } from 'vue'

/** How far the server's clock is ahead of this device's, in milliseconds. */
let scarto = 0

/** The server's clock as of now: what is dated, and what lies in the future, goes by it. */
export const adesso = () => new Date(Date.now() + scarto)

const giorno = (data: Date) => new Date(data.getFullYear(), data.getMonth(), data.getDate())

const girato = ref(0)
/** A page may stay open past midnight, and the device may sleep through it. */
const controlla = () => (girato.value = giorno(adesso()).getTime())
setInterval(controlla, 30_000)
document.addEventListener('visibilitychange', controlla)

/** The day of now, as its first moment. What shows it turns with it at midnight. */
export function oggi(): Date {
  void girato.value
  return giorno(adesso())
}

/** The longest that an answer may have been on its way. */
const RITARDO = 60_000

/** Takes over the time that the server has just told. */
export function regolaOrologio(server: Date) {
  const nuovo = server.getTime() - Date.now()
  // An answer that was long on its way tells an earlier time than one that came at once: that is no clock put back.
  if (nuovo > scarto || nuovo < scarto - RITARDO) scarto = nuovo
  controlla()
}
