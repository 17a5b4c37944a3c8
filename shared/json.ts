export type JsonObject = Record<string, unknown>

export function isJsonObject(value: unknown): value is JsonObject {
  return typeof value === 'object' && value !== null && !Array.isArray(value)
}

// The lenient readers: what is missing or of another type gives the default, never an error.

export function readJsonString(json: JsonObject, key: string): string {
  const value = json[key]
  return typeof value === 'string' ? value : ''
}

export function readJsonInt(json: JsonObject, key: string): number {
  const value = json[key]
  return Number.isInteger(value) ? (value as number) : 0
}

/** The same for a number with a fraction. */
export function readJsonDouble(json: JsonObject, key: string): number {
  const value = json[key]
  return typeof value === 'number' ? value : 0
}

export function readJsonBool(json: JsonObject, key: string): boolean {
  return json[key] === true
}

/** The value itself when it is a map, such as what a page was given; else an empty one. */
export const jsonMapOf = (value: unknown): JsonObject => (isJsonObject(value) ? value : {})

export const readJsonMap = (json: JsonObject, key: string): JsonObject => jsonMapOf(json[key])

export function readJsonList(json: JsonObject, key: string): unknown[] {
  const value = json[key]
  return Array.isArray(value) ? value : []
}

export function readJsonStringList(json: JsonObject, key: string): string[] {
  const value = json[key]
  return Array.isArray(value) ? value.map(String) : []
}

export function readJsonIntList(json: JsonObject, key: string): number[] {
  const value = json[key]
  if (!Array.isArray(value)) return []
  if (!value.every(Number.isInteger)) throw new TypeError(`"${key}" holds more than whole numbers`)
  return value
}
