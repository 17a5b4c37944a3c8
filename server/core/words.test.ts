import { readFileSync } from 'node:fs'
import { expect, test } from 'vitest'

test('no list has a word twice', () => {
  const source = readFileSync(new URL('./words.ts', import.meta.url), 'utf8')
  const lists = Array.from(source.matchAll(/`[^`]+`|'[^'\n]+'/g), ([list]) =>
    list.slice(1, -1).trim().split(/\s+/),
  )
  expect(lists.length).toBeGreaterThan(50)
  expect(lists.flatMap((words) => words.filter((word, place) => words.indexOf(word) !== place))).toEqual([])
})
