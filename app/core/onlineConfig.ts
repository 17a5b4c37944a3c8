import { parseLocalDateTime } from '../../shared/dates'
import { isJsonObject } from '../../shared/json'
import { getLogger } from './log'
import { getStoreValue, StoreBox } from './StoreBox'

/** The parameters that the server sent last. */
export const onlineConfigBox = new StoreBox('app.online.config')

/**
 * A parameter that the server may change without a new release; the caller's default when it didn't. The default
 * tells the kind: a number is read whole unless the default has a fraction, a switch is on from 1, lists and maps
 * travel as JSON texts.
 */
export function getOnlineConfig<Value>(key: string, defaultValue: Value): Widened<Value> {
  try {
    return read(key, defaultValue) as Widened<Value>
  } catch (error) {
    getLogger('AppOnlineConfig').warning(`在线参数解析失败 ${key}: ${error}`, error)
    return defaultValue as Widened<Value>
  }
}

/** The default 0 stands for any number. */
export type Widened<Value> = Value extends number
  ? number
  : Value extends string
    ? string
    : Value extends boolean
      ? boolean
      : Value

function read(key: string, defaultValue: unknown): unknown {
  if (typeof defaultValue === 'number') {
    const number = getStoreValue(defaultValue, key, onlineConfigBox)
    return Number.isInteger(defaultValue) ? Math.trunc(number) : number
  }
  if (typeof defaultValue === 'boolean') {
    const number = getStoreValue(Number(defaultValue), key, onlineConfigBox)
    return getStoreValue(number >= 1, key, onlineConfigBox)
  }
  if (typeof defaultValue === 'string') return getStoreValue(defaultValue, key, onlineConfigBox)
  const text = getStoreValue('', key, onlineConfigBox)
  if (!text) return defaultValue
  if (defaultValue instanceof Date) return dateOf(text)
  const value: unknown = JSON.parse(text)
  const fits = Array.isArray(defaultValue) ? Array.isArray(value) : isJsonObject(value)
  if (!fits) throw new TypeError(`${text} is of another kind`)
  return value
}

function dateOf(text: string): Date {
  const date = parseLocalDateTime(text)
  if (!date) throw new TypeError(`"${text}" is no time`)
  return date
}
