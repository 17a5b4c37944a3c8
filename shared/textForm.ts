import { isJsonObject } from './json'

/** "MXAuthInfo(id: 7, isNew: false)": how a record shows in logs. What must stay secret isn't given. */
export function textForm(name: string, fields: object): string {
  const shown = Object.entries(fields).map(([key, value]) => `${key}: ${value}`)
  return `${name}(${shown.join(', ')})`
}

/** "{ids: [1, 2], isNew: true}": any value in a line of a log. */
export function plainText(value: unknown): string {
  if (Array.isArray(value)) return `[${value.map(plainText).join(', ')}]`
  if (!isJsonObject(value)) return String(value)
  const entries = Object.entries(value).map(([key, value]) => `${key}: ${plainText(value)}`)
  return `{${entries.join(', ')}}`
}
