export const longestAddress = 1000

export const isHttpAddress = (text: string) => /^https?:\/\//.test(text) && URL.canParse(text)

/** Pictures of this server are kept without its address, because each phone may reach it under another. */
export function storedAddress(address: string, origin: string): string {
  if (!isHttpAddress(address)) return ''
  const { pathname, port } = new URL(address)
  return /^\/(icons|files|fenmo)\//.test(pathname) && port === new URL(origin).port ? pathname : address
}

export function shownAddress(stored: string, origin: string): string {
  return stored.startsWith('/') ? origin + stored : stored
}

/** Pictures and recordings of this server wherever they stand in something, also inside a text of JSON. */
export function withShownAddresses<Content>(content: Content, origin: string): Content {
  return JSON.parse(JSON.stringify(content).replace(/(?<=")(?=\/(?:icons|files|fenmo)\/)/g, origin))
}
