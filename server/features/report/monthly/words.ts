import type { BillGroup } from './store'

const mostWords = 40
const longestWord = 12
/** So many bills are too few for words. */
const tooFew = 3

export const shortened = (word: string) => {
  const letters = [...word]
  return letters.length > longestWord ? `${letters.slice(0, longestWord - 1).join('')}…` : word
}

/** What people wrote and the categories they chose, the most frequent first. */
export function wordCloudOf(groups: BillGroup[]) {
  if (countOf(groups) <= tooFew) return { list: [], count: tooFew }
  const weights = new Map<string, number>()
  for (const { category_name, remark, count } of groups) {
    for (const word of new Set([category_name, ...remark.split(/[\s，。、；！？]+/)].map(shortened)))
      if (word) weights.set(word, (weights.get(word) ?? 0) + count)
  }
  const list = [...weights].map(([name, weight]) => ({ name, weight }))
  return { list: list.sort((one, other) => other.weight - one.weight).slice(0, mostWords), count: tooFew }
}

export const countOf = (groups: BillGroup[]) => groups.reduce((sum, { count }) => sum + count, 0)
