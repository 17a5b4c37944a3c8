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

/** As it lies on this device: another text is another value. */
export function storedText(key: string, box: StoreBox): string | null {
  return localStorage.getItem(place(box, key))
}

/** The stored value when it is of the default's kind, else the default. */
export function getStoreValue(defaultValue: string, key: string, box: StoreBox): string
export function getStoreValue(defaultValue: number, key: string, box: StoreBox): number
export function getStoreValue(defaultValue: boolean, key: string, box: StoreBox): boolean
/** Objects are read with `readStoreJsonMap`; here they always give the default. */
export function getStoreValue<Value>(defaultValue: Value, key: string, box: StoreBox): Value
export function getStoreValue(defaultValue: unknown, key: string, box: StoreBox): unknown {
  const text = storedText(key, box)
  if (text === null) return defaultValue
  try {
    const value: unknown = JSON.parse(text)
    return typeof value === typeof defaultValue ? value : defaultValue
  } catch {
    getLogger('AppLog').warning(`"${key}" in "${box.name}" is damaged and counts as nothing stored`)
    return defaultValue
  }
}

/**
 * Numbers, truth values and texts are kept as they are, anything else as its JSON text. A write that fails is only
 * logged: a bill that was saved counts as saved, also when the storage is full.
 */
export function setStoreValue(value: unknown, key: string, box: StoreBox): void {
  if (!tryStoreValue(value, key, box)) {
    getLogger('AppLog').warning(`no room for "${key}" in "${box.name}"`)
  }
}

/** For what must not get lost unnoticed. False when the storage doesn't take it. */
export function tryStoreValue(value: unknown, key: string, box: StoreBox): boolean {
  const stored = JSON.stringify(typeof value === 'object' ? JSON.stringify(value) : value)
  try {
    localStorage.setItem(place(box, key), stored)
    return true
  } catch {
    return false
  }
}

export function hasStoreValue(key: string, box: StoreBox): boolean {
  return storedText(key, box) !== null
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
