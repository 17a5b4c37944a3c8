import { z } from 'zod'

type Path = PropertyKey[]
type Fields = Record<string, unknown>
interface Shape {
  const?: unknown
  enum?: unknown[]
  anyOf?: Shape[]
  allOf?: Shape[]
  type?: string
  properties?: Record<string, Shape>
  required?: string[]
  items?: Shape
}

/** Every field takes one or the other of these. */
const usual = [
  '2026-12-05',
  1,
  '1',
  2026,
  true,
  '',
  '10:30',
  '午饭',
  '+8613800000001',
  'http://pocket.test/icons/mascot.svg',
  'daily_free',
]

/** Fields of the right type, with all that may be left out or without it. */
function outline(shape: Shape, known: Fields, isWhole: boolean): unknown {
  if ('const' in shape) return shape.const
  if (shape.enum) return shape.enum[0]
  if (shape.anyOf) return outline(shape.anyOf.findLast(({ type }) => type !== 'null') ?? {}, known, isWhole)
  if (shape.allOf) return Object.assign({}, ...shape.allOf.map((part) => outline(part, known, isWhole)))
  if (shape.type === 'array') return [outline(shape.items ?? {}, known, isWhole)]
  if (shape.type === 'boolean') return true
  if (shape.type !== 'object') return shape.type === 'string' ? usual[0] : 1
  const fields = Object.entries(shape.properties ?? {}).filter(
    ([name]) => isWhole || shape.required?.includes(name),
  )
  return Object.fromEntries(
    fields.map(([name, field]) => [
      name,
      name in known && !field.enum ? known[name] : outline(field, known, isWhole),
    ]),
  )
}

function replaced(content: unknown, [key, ...rest]: Path, value: unknown): unknown {
  if (key === undefined) return value
  const copy = (Array.isArray(content) ? [...content] : { ...(content as object) }) as Record<
    PropertyKey,
    unknown
  >
  copy[key] = replaced(copy[key], rest, value)
  return copy
}

function pathsOf(content: unknown, path: Path = []): Path[] {
  if (typeof content !== 'object' || content === null) return [path]
  const inner = Object.entries(content).flatMap(([key, value]) => pathsOf(value, [...path, key]))
  return path.length > 0 ? [...inner, path] : inner
}

/** Tries the usual values on each field that the schema refuses. */
function fitting(schema: z.ZodType, known: Fields, isWhole: boolean): unknown {
  const shape = z.toJSONSchema(schema, { io: 'input', unrepresentable: 'any' }) as Shape
  let content = outline(shape, known, isWhole)
  const tries = new Map<string, number>()
  for (;;) {
    const [issue] = schema.safeParse(content).error?.issues ?? []
    const place = issue?.path.join('.') ?? ''
    const count = tries.get(place) ?? 0
    if (!issue || !place || count === usual.length) return content
    tries.set(place, count + 1)
    content = replaced(content, issue.path, usual[count])
  }
}

/** A schema that fails lets the server fail. */
function letsThrough(schema: z.ZodType, content: unknown): boolean {
  try {
    return schema.safeParse(content).success
  } catch {
    return true
  }
}

/**
 * For tests: what a call may bring. The shortest content that its schema takes, the longest, and that with each of
 * the odd values wherever the schema lets it through. `known` are values by the names of their fields.
 */
export function contentsFor(schema: z.ZodType, known: Fields, odd: readonly unknown[]): unknown[] {
  const whole = fitting(schema, known, true)
  const withOdd = odd.map((value) =>
    pathsOf(whole).reduce((content, path) => {
      const changed = replaced(content, path, value)
      return letsThrough(schema, changed) ? changed : content
    }, whole),
  )
  const contents = [fitting(schema, known, false), whole, ...withOdd]
  return [...new Map(contents.map((content) => [JSON.stringify(content), content])).values()]
}
