import { isOwnName } from './ownNames'

export const longestAddress = 1000

export const isHttpAddress = (text: string) => /^https?:\/\//.test(text) && URL.canParse(text)

/** Gives how a picture is kept that somebody sends, or nothing. `kept` is what stands in its place already. */
export type Stored = (address: string, ...kept: (string | undefined)[]) => string

/**
 * Pictures of this server are kept without its address, because each phone may reach it under another. Of other servers
 * none is taken, as everybody's phone would call them; those that are kept already stay.
 */
export const storedBy =
  (names: readonly string[]): Stored =>
  (address, ...kept) => {
    if (kept.includes(address)) return address
    if (!isHttpAddress(address)) return ''
    const { hostname, pathname } = new URL(address)
    // The server gives them in full. One that grows as it is read would get past the longest text that is taken.
    const isWhole = isOwnName(hostname, names) && address.includes(pathname)
    return isWhole && /^\/(icons|files|fenmo)\//.test(pathname) ? pathname : ''
  }

export function shownAddress(stored: string, origin: string): string {
  return stored.startsWith('/') ? origin + stored : stored
}

/** Pictures and recordings of this server wherever they stand in something, also inside a text of JSON. */
export function withShownAddresses<Content>(content: Content, origin: string): Content {
  return JSON.parse(JSON.stringify(content).replace(/(?<=")(?=\/(?:icons|files|fenmo)\/)/g, origin))
}
