import { commonStore } from './stores'

/** Of money that people really get or save, whatever currency their book is kept in. */
export const cashSymbol = '¥'

/** Of the book. */
const bookSymbol = () => commonStore().currencySymbol

/** Two decimals, none for a whole number. */
export function formatAmountNumber(value: number): string {
  return Number.isInteger(value) ? String(value) : value.toFixed(2)
}

/** The sign, the currency symbol and two decimals: "-¥12.50". */
export function formatSignedAmount(cents: number, { showPlus = true } = {}): string {
  const sign = cents < 0 ? '-' : cents > 0 && showPlus ? '+' : ''
  return `${sign}${amountText(Math.abs(cents))}`
}

/** "¥12.50" */
export function amountText(cents: number): string {
  return `${bookSymbol()}${yuanText(cents)}`
}

/** An amount as it is typed, with its sign before the currency: "-¥12.5". */
export const typedAmount = (text: string, symbol = bookSymbol()): string =>
  text === '' ? '' : text.replace(/^-?/, (sign) => sign + symbol)

/** From ten thousand on in units of ten thousand: "¥1.23w+". */
export function formatAmountWithWan(cents: number): string {
  return `${cents < 0 ? '-' : ''}${bookSymbol()}${formatPosterAmount(Math.abs(cents))}`
}

/** The same without a symbol: "1.23w+". */
export function formatPosterAmount(cents: number): string {
  const yuan = Math.abs(cents) / 100
  const text = yuan >= 10_000 ? `${(yuan / 10_000).toFixed(2)}w+` : yuan.toFixed(2)
  return cents < 0 ? `-${text}` : text
}

/** From a million on in units of ten thousand: "¥123.46w". */
export function formatFlowAmount(cents: number): string {
  const isLong = Math.abs(cents) >= 100_000_000
  return isLong ? `${amountText(cents / 10_000)}w` : amountText(cents)
}

/** Yuan, shortened above ten thousand: "¥1.23w", "¥12w", "¥1kw". */
export function formatCompactAmount(yuan: number, { decimals = 2, symbol = bookSymbol() } = {}): string {
  if (yuan >= 10_000_000) return `${symbol}${Math.trunc(yuan / 10_000_000)}kw`
  if (yuan > 100_000) return `${symbol}${Math.trunc(yuan / 10_000)}w`
  return yuan > 10_000 ? `${symbol}${(yuan / 10_000).toFixed(2)}w` : `${symbol}${yuan.toFixed(decimals)}`
}

/** Whole yuan, what is behind the point is dropped; from a hundred thousand on in units of ten thousand. */
export function formatWholeYuan(cents: number, { compact = true } = {}): string {
  const yuan = Math.trunc(Math.abs(cents) / 100)
  const text = compact && yuan > 99_999 ? `${Math.trunc(yuan / 10_000)}w+` : String(yuan)
  return `${cents < 0 && yuan > 0 ? '-' : ''}${bookSymbol()}${text}`
}

export function cashText(cents: number): string {
  return `${cents < 0 ? '-' : ''}${cashSymbol}${yuanText(Math.abs(cents))}`
}

/** "12.50" for 1250 cents, without a symbol. */
export function yuanText(cents: number): string {
  return (cents / 100).toFixed(2)
}

/**
 * Cents from yuan with up to two decimals. 19.99 * 100 is a little less than 1999 in binary numbers, so the
 * nearest whole number is taken, never the one below.
 */
export function centsOfYuan(yuan: number): number {
  return Math.round(yuan * 100)
}
