import { ref } from 'vue'

/** How far the server's clock is ahead of this device's, in milliseconds. */
let scarto = 0

/** The server's clock as of now: what is dated, and what lies in the future, goes by it. */
export const adesso = () => new Date(Date.now() + scarto)

const giorno = (data: Date) => new Date(data.getFullYear(), data.getMonth(), data.getDate())

const girato = ref(0)
/** Looks whether a new day has begun: the page may stay open past midnight, and the device may sleep through it. */
const controlla = () => (girato.value = giorno(adesso()).getTime())
setInterval(controlla, 30_000)
document.addEventListener('visibilitychange', controlla)

/** Today, as its first moment. Whatever is computed from it changes at midnight. */
export function oggi(): Date {
  void girato.value
  return giorno(adesso())
}

/** The longest that the server's answer may have taken to arrive. */
const RITARDO = 60_000

/** Takes over the time that the server has just told. */
export function regolaOrologio(server: Date) {
  const nuovo = server.getTime() - Date.now()
  // An answer that took long tells an earlier time than one that came at once: that doesn't mean that the clock was put back.
  if (nuovo > scarto || nuovo < scarto - RITARDO) scarto = nuovo
  controlla()
}
