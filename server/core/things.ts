import { readFileSync } from 'node:fs'

/** "医疗: 血糖仪 雾化器": what can be bought or paid for, by the category that it belongs to. */
const lists = readFileSync(new URL('things.txt', import.meta.url), 'utf8')
  .trim()
  .split('\n')

export const categoryOfThing = new Map(
  lists.flatMap((list) => {
    const [category = '', things = ''] = list.split(': ')
    return things.split(' ').map((thing): [string, string] => [thing, category])
  }),
)

const longest = Math.max(...Array.from(categoryOfThing.keys(), ({ length }) => length))

/** What stands farther behind tells nothing. */
const longestText = 100
const segmenter = new Intl.Segmenter('zh', { granularity: 'word' })

/** The longest thing that a text names, and of equal ones the last: "饮料酒水" has no "料酒". */
export function longestThingIn(text: string): string {
  const lower = text.slice(0, longestText).toLowerCase()
  const places = [...Array.from(segmenter.segment(lower), ({ index }) => index), lower.length]
  let best = ''
  for (const [place, from] of places.entries())
    for (const to of places.slice(place + 1, place + 1 + longest)) {
      const thing = lower.slice(from, to)
      if (thing.length >= best.length && categoryOfThing.has(thing)) best = thing
    }
  return best
}

/** With such a sign things end rather than begin: "网球拍", "防潮箱". */
export const lastSigns = lastOf(categoryOfThing.keys())

function lastOf(things: Iterable<string>): Set<string> {
  const [first, last] = [new Map<string, number>(), new Map<string, number>()]
  for (const thing of things)
    for (const [counts, sign] of [
      [first, thing.charAt(0)],
      [last, thing.slice(-1)],
    ] as const)
      counts.set(sign, (counts.get(sign) ?? 0) + 1)
  return new Set(
    Array.from(last)
      .filter(([sign, count]) => count >= 20 && count > 1.5 * (first.get(sign) ?? 0))
      .map(([sign]) => sign),
  )
}
