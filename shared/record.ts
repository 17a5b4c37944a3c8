import {
  isJsonObject,
  type JsonObject,
  readJsonBool,
  readJsonInt,
  readJsonIntList,
  readJsonMap,
  readJsonString,
  readJsonStringList,
} from './json'

/**
 * A record is the shape of one JSON object that travels between app and server. It is declared once, as a
 * table of its keys; type, reader and writer follow from that table:
 *
 *   export const FlowCommentModel = record({ id: lenient.text, user_id: lenient.int })
 *   export type FlowCommentModel = ValueOf<typeof FlowCommentModel>
 *
 * Strict fields refuse a value of another type, lenient ones take the default instead.
 */
export interface RecordType<Value> {
  /** Throws when a strict field holds a value of another type. `fromJson({})` is the empty record. */
  fromJson(json: JsonObject): Value
  toJson(value: Value): JsonObject
  /** Its keys, for the log. */
  toString(): string
}

export type ValueOf<Type> = Type extends RecordType<infer Value> ? Value : never

export interface Field<Value> {
  read(json: JsonObject, key: string): Value
  write(value: Value): unknown
}

type Fields = Record<string, Field<unknown>>
type Values<Shape extends Fields> = {
  [Key in keyof Shape]: Shape[Key] extends Field<infer Value> ? Value : never
}

/**
 * `written` names the keys of the written form in their order; without it all keys are written. What is `checked`
 * must fit, although nobody keeps it.
 */
export function record<Shape extends Fields>(
  fields: Shape,
  {
    written = Object.keys(fields),
    checked = {},
  }: { written?: (keyof Shape & string)[]; checked?: Fields } = {},
): RecordType<Values<Shape>> {
  const [read, onlyChecked] = [Object.entries(fields), Object.entries(checked)]
  return {
    fromJson(json) {
      for (const [key, field] of onlyChecked) field.read(json, key)
      // A plain loop: a month may have thousands of bills.
      const values: Record<string, unknown> = {}
      for (const [key, field] of read) values[key] = field.read(json, key)
      return values as Values<Shape>
    },
    toJson: (value) => Object.fromEntries(written.map((key) => [key, fields[key]?.write(value[key])])),
    toString: () => `record of ${Object.keys(fields).join(', ')}`,
  }
}

function as<Value>(
  read: Field<Value>['read'],
  write: Field<Value>['write'] = (value) => value ?? null,
): Field<Value> {
  return { read, write }
}

function strictField<Value>(what: string, fits: (value: unknown) => boolean, missing: Value): Field<Value> {
  return as((json, key) => {
    const value = json[key]
    if (value === undefined || value === null) return missing
    if (!fits(value)) throw new TypeError(`"${key}" is not ${what}: ${JSON.stringify(value)}`)
    return value as Value
  })
}

const isText = (value: unknown) => typeof value === 'string'
const isFlag = (value: unknown) => typeof value === 'boolean'
const areTexts = (value: unknown) => Array.isArray(value) && value.every(isText)
const areInts = (value: unknown) => Array.isArray(value) && value.every(Number.isInteger)

export const strict = {
  int: strictField<number>('a whole number', Number.isInteger, 0),
  text: strictField<string>('a text', isText, ''),
  flag: strictField<boolean>('a truth value', isFlag, false),
  /** No value instead of a default when the key is missing. */
  optionalInt: strictField<number | null>('a whole number', Number.isInteger, null),
  optionalText: strictField<string | null>('a text', isText, null),
  optionalFlag: strictField<boolean | null>('a truth value', isFlag, null),
  optionalTexts: strictField<string[] | null>('a list of texts', areTexts, null),
  optionalInts: strictField<number[] | null>('a list of whole numbers', areInts, null),
}

export const lenient = {
  int: as(readJsonInt),
  /** -1 for what has none. */
  id: as((json, key) => (Number.isInteger(json[key]) ? (json[key] as number) : -1)),
  text: as(readJsonString),
  flag: as(readJsonBool),
  optionalInt: as((json, key) => (Number.isInteger(json[key]) ? (json[key] as number) : null)),
  optionalText: as((json, key) => (isText(json[key]) ? (json[key] as string) : null)),
  optionalFlag: as((json, key) => (isFlag(json[key]) ? (json[key] as boolean) : null)),
  map: as(readJsonMap),
  texts: as(readJsonStringList),
  ints: as(readJsonIntList),
}

/** Refuses an object without the key. */
export function required<Value>(field: Field<Value>): Field<NonNullable<Value>> {
  return {
    read(json, key) {
      const value = (json[key] ?? null) === null ? null : field.read(json, key)
      if (value === null || value === undefined) throw new TypeError(`"${key}" is missing`)
      return value
    },
    write: field.write,
  }
}

function readObject<Value>(type: RecordType<Value>, value: unknown, key: string): Value {
  if (!isJsonObject(value)) throw new TypeError(`"${key}" holds something that is no object`)
  return type.fromJson(value)
}

/** One nested record; a missing key reads as an empty one. */
export function objectOf<Value>(type: RecordType<Value>): Field<Value> {
  return as((json, key) => readObject(type, json[key] ?? {}, key), type.toJson)
}

/** The same, and no value where no object stands. */
export function optionalObjectOf<Value>(type: RecordType<Value>): Field<Value | null> {
  return as(
    (json, key) => (isJsonObject(json[key]) ? type.fromJson(json[key]) : null),
    (value) => value && type.toJson(value),
  )
}

/** The same, and an empty one where no object stands. */
export function partOf<Value>(type: RecordType<Value>): Field<Value> {
  return as((json, key) => type.fromJson(readJsonMap(json, key)), type.toJson)
}

/** A member by its value, and a certain one for any other value. */
export function memberOr<Type extends { value: string }>(members: readonly Type[], other: Type): Field<Type> {
  return as(
    (json, key) => members.find(({ value }) => value === json[key]) ?? other,
    ({ value }) => value,
  )
}

/** A list of records. A missing key gives an empty list; what a value that is no list does is up to the record. */
export function listOf<Value>(type: RecordType<Value>, { refuseOther = false } = {}): Field<Value[]> {
  return as(
    (json, key) => {
      const value = json[key]
      if (Array.isArray(value)) return value.map((element) => readObject(type, element, key))
      if (refuseOther && value !== undefined && value !== null) throw new TypeError(`"${key}" is no list`)
      return []
    },
    (list) => list.map(type.toJson),
  )
}

/** A list that tells "missing" from "empty". An element that is no object is refused, or left out if told so. */
export function optionalListOf<Value>(
  type: RecordType<Value>,
  { skipOther = false } = {},
): Field<Value[] | null> {
  const list = listOf(type, { refuseOther: true })
  return as(
    (json, key) => {
      const value = json[key] ?? null
      if (value === null) return null
      return list.read(skipOther && Array.isArray(value) ? { [key]: value.filter(isJsonObject) } : json, key)
    },
    (value) => value && list.write(value),
  )
}

/** The records of a list. Whatever else stands there, or in its place, is left out. */
export function recordsOf<Value>(type: RecordType<Value>): Field<Value[]> {
  return as(
    (json, key) => {
      const value = json[key]
      return Array.isArray(value) ? value.filter(isJsonObject).map(type.fromJson) : []
    },
    (list) => list.map(type.toJson),
  )
}
