import { isJsonObject, type JsonObject } from '../../shared/json'
import { getLogger } from './log'

/**
 * A named box of settings, counters and cached records on this device. A box holds nothing in memory, so the
 * tabs of one phone always see each other's writes.
 */
export class StoreBox {
  constructor(readonly name: string) {}
}

const place = (box: StoreBox, key: string) => `${box.name}/${key}`

/** The stored value when it is of the default's kind, else the default. */
export function getStoreValue(defaultValue: string, key: string, box: StoreBox): string
export function getStoreValue(defaultValue: number, key: string, box: StoreBox): number
export function getStoreValue(defaultValue: boolean, key: string, box: StoreBox): boolean
/** Objects are read with `readStoreJsonMap`; here they always give the default. */
export function getStoreValue<Value>(defaultValue: Value, key: string, box: StoreBox): Value
export function getStoreValue(defaultValue: unknown, key: string, box: StoreBox): unknown {
  const text = localStorage.getItem(place(box, key))
  if (text === null) return defaultValue
  try {
    const value: unknown = JSON.parse(text)
    return typeof value === typeof defaultValue ? value : defaultValue
  } catch {
    getLogger('AppLog').warning(`"${key}" in "${box.name}" is damaged and counts as nothing stored`)
    return defaultValue
  }
}

/** Numbers, truth values and texts are kept as they are, anything else as its JSON text. */
export function setStoreValue(value: unknown, key: string, box: StoreBox): void {
  const stored = typeof value === 'object' ? JSON.stringify(value) : value
  localStorage.setItem(place(box, key), JSON.stringify(stored))
}

export function hasStoreValue(key: string, box: StoreBox): boolean {
  return localStorage.getItem(place(box, key)) !== null
}

export function removeStoreValue(key: string, box: StoreBox): void {
  localStorage.removeItem(place(box, key))
}

/** An empty object when the key is absent. Throws when the text is no JSON object. */
export function readStoreJsonMap(box: StoreBox, key: string): JsonObject {
  const value: unknown = JSON.parse(getStoreValue('{}', key, box))
  if (!isJsonObject(value)) throw new TypeError(`"${key}" in "${box.name}" is no JSON object`)
  return value
}

/** In no order. */
export function storedKeys(box: StoreBox): string[] {
  const prefix = place(box, '')
  return Object.keys(localStorage)
    .filter((key) => key.startsWith(prefix))
    .map((key) => key.slice(prefix.length))
}

export function clearStoreBox(box: StoreBox): void {
  for (const key of storedKeys(box)) removeStoreValue(key, box)
}
