/** What the address of a video that plays inside a page begins with. */
const EMBED: string = import.meta.env.VITE_VIDEO_EMBED

/** An address elsewhere on the web, or nothing: what a person typed must not run here, nor as a page of ours. */
function indirizzoWeb(testo: string): URL | null {
  try {
    const url = new URL(/^\w+:\/\//.test(testo) ? testo : `https://${testo}`)
    return /^https?:$/.test(url.protocol) && url.origin !== location.origin ? url : null
  } catch {
    return null
  }
}

/** The address of a video that plays inside our page. Only its service's do: any other page could ask for the password there. */
export function videoInterno(indirizzo: string): string | null {
  const [video, servizio] = [indirizzo, EMBED].map(indirizzoWeb)
  const suo = video && servizio && video.origin === servizio.origin && video.href.startsWith(servizio.href)
  return suo ? video.href : null
}

/** Where the video of a link plays inside a page: the link may name it in its query or at the end of a short address. */
export function indirizzoVideo(link: string): string | null {
  const url = indirizzoWeb(link.trim())
  if (!url) return null
  const daQuery = url.searchParams.get('v')
  if (!daQuery && url.href.includes('embed')) return url.href
  const id = daQuery || url.pathname.split('/')[1]
  return id ? EMBED + encodeURIComponent(id) : null
}

export function apriVideo(indirizzo: string) {
  const url = indirizzoWeb(indirizzo)
  if (url) window.open(url.href, '_blank', 'noopener')
}
