import {
  isJsonObject,
  type JsonObject,
  readJsonBool,
  readJsonInt,
  readJsonIntList,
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

/** `written` names the keys of the written form in their order; without it all keys are written. */
export function record<Shape extends Fields>(
  fields: Shape,
  { written = Object.keys(fields) }: { written?: (keyof Shape & string)[] } = {},
): RecordType<Values<Shape>> {
  return {
    fromJson: (json) =>
      Object.fromEntries(
        Object.entries(fields).map(([key, field]) => [key, field.read(json, key)]),
      ) as Values<Shape>,
    toJson: (value) => Object.fromEntries(written.map((key) => [key, fields[key]?.write(value[key])])),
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

export const strict = {
  int: strictField<number>('a whole number', Number.isInteger, 0),
  text: strictField<string>('a text', isText, ''),
  flag: strictField<boolean>('a truth value', isFlag, false),
  /** No value instead of a default when the key is missing. */
  optionalInt: strictField<number | null>('a whole number', Number.isInteger, null),
  optionalText: strictField<string | null>('a text', isText, null),
}

export const lenient = {
  int: as(readJsonInt),
  text: as(readJsonString),
  flag: as(readJsonBool),
  optionalInt: as((json, key) => (Number.isInteger(json[key]) ? (json[key] as number) : null)),
  optionalText: as((json, key) => (isText(json[key]) ? (json[key] as string) : null)),
  optionalFlag: as((json, key) => (isFlag(json[key]) ? (json[key] as boolean) : null)),
  texts: as(readJsonStringList),
  ints: as(readJsonIntList),
}

/** Refuses an object without the key. */
export function required<Value>(field: Field<Value>): Field<Value> {
  return {
    read: (json, key) => {
      if ((json[key] ?? null) === null) throw new TypeError(`"${key}" is missing`)
      return field.read(json, key)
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

/** A list that tells "missing" from "empty". */
export function optionalListOf<Value>(type: RecordType<Value>): Field<Value[] | null> {
  const list = listOf(type, { refuseOther: true })
  return as(
    (json, key) => ((json[key] ?? null) === null ? null : list.read(json, key)),
    (value) => value && list.write(value),
  )
}
