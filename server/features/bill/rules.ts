import { parseDate, parseLocalDateTime } from '../../../shared/dates'

/** A text that names a real moment; a day alone is one too. */
export const isMoment = (text: string) => parseLocalDateTime(text) !== null

export const isDay = (text: string) => parseDate(text) !== null

export const isHttpAddress = (value: unknown) => typeof value === 'string' && /^https?:\/\//.test(value)

/** Pictures of this server are kept without its address, because each phone may reach it under another. */
export function storedAddress(address: string, origin: string): string {
  if (!isHttpAddress(address) || !URL.canParse(address)) return ''
  const { pathname, port } = new URL(address)
  return pathname.startsWith('/icons/') && port === new URL(origin).port ? pathname : address
}

export function shownAddress(stored: string, origin: string): string {
  return stored.startsWith('/') ? origin + stored : stored
}

/** Old apps send 0 for a bill that belongs to both. */
export function ownerOf(amountUser: unknown): number | null {
  return typeof amountUser === 'number' && amountUser !== 0 ? amountUser : null
}
