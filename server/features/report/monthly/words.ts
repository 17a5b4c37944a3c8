import type { BillGroup } from './store'

const mostWords = 40
const longestWord = 12
const mostOfRemark = 20
/** Where there are more, those that were written once don't count. */
const mostWeighed = 50_000
/** So many bills are too few for words. */
const tooFew = 3

const isNumber = (word: string) => /^[\p{Nd}.,:/¥+-]+$/u.test(word)

export const shortened = (word: string) => {
  const letters = [...word]
  return letters.length > longestWord ? `${letters.slice(0, longestWord - 1).join('')}…` : word
}

/** How often each word was written, and each category chosen. */
type Weights = Map<string, number>

export function weighWords(groups: BillGroup[], weights: Weights = new Map()): Weights {
  for (const { category_name, remark, count } of groups) {
    const written = remark.split(/[\s，。、；！？]+/, mostOfRemark)
    for (const word of new Set([category_name, ...written].map(shortened)))
      if (word && !isNumber(word)) weights.set(word, (weights.get(word) ?? 0) + count)
  }
  if (weights.size > mostWeighed) for (const [word, weight] of weights) if (weight === 1) weights.delete(word)
  return weights
}

/** The most frequent first. */
export function wordCloudOf(weights: Weights, billCount: number) {
  if (billCount <= tooFew) return { list: [], count: tooFew }
  const list = [...weights].map(([name, weight]) => ({ name, weight }))
  return { list: list.sort((one, other) => other.weight - one.weight).slice(0, mostWords), count: tooFew }
}

export const countOf = (groups: BillGroup[]) => groups.reduce((sum, { count }) => sum + count, 0)
