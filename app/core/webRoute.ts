export function isWebAddress(address: string): boolean {
  return URL.canParse(address) && /^https?:$/.test(new URL(address).protocol)
}

/** The location that shows a web page below a title bar. */
export function toWebRoute(address: string): string {
  return `/web?path=${encodeURIComponent(plainAddress(address))}&showBack=true&layoutStyle=2`
}

/** Some web pages encode an address themselves before they hand it on. */
function plainAddress(address: string): string {
  if (!/^https?%3A/i.test(address)) return address
  try {
    return decodeURIComponent(address)
  } catch {
    return address
  }
}

/** What "/web" takes besides a location with the address in it: a page without a title bar. */
export interface WebPageArgs {
  url: string
  /** The phone's back key goes back inside the page first. */
  needPopControl?: boolean
  /** Sent to the page by POST. */
  form?: Record<string, string>
}
