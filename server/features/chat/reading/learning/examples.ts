import { readdirSync, readFileSync } from 'node:fs'
import { parse } from 'node:path'
import { hashOf } from '../LinearModel'
import type { Owner } from '../owner'

export interface ExampleBill {
  /** cents, below zero for an expense */
  amount: number
  name: string
  day: string
  /** Not known of all. */
  owner: Owner | undefined
}

export interface Example {
  kind: string
  text: string
  bills: ExampleBill[]
  /** One in ten is never learned from: it tells how well the rest was learned. */
  isKept: boolean
}

/** A Wednesday. All days that the examples name are counted from it. */
export const exampleDay = '2026-11-18'

const folder = new URL('examples/', import.meta.url)

export function readExamples(): Example[] {
  const files = readdirSync(folder)
    .filter((name) => name.endsWith('.tsv'))
    .sort()
  return files.flatMap((file) =>
    readFileSync(new URL(file, folder), 'utf8')
      .split('\n')
      .filter(Boolean)
      .flatMap((line) => examplesOf(parse(file).name, line)),
  )
}

const fewestVariants = 12

/**
 * "[买菜|打车][20|35]" stands for several messages, in which each word of the longest brackets has its turn. "$1" among
 * the bills is what the first brackets give.
 */
function examplesOf(kind: string, line: string): Example[] {
  const [written = '', bills = ''] = line.replaceAll('\\n', '\n').split('\t')
  const isKept = hashOf(written) % 10 === 0
  const choices = Array.from(written.matchAll(/\[(.*?)\]/g), ([, list = '']) => list.split('|'))
  const longest = Math.max(1, ...choices.map(({ length }) => length))
  const count = choices.length === 0 || isKept ? 1 : Math.max(fewestVariants, longest)
  const variants = Array.from({ length: count }, (_, variant) => {
    const chosen = choices.map((list, index) => {
      const turn = list.length === longest ? variant + index : hashOf(`${variant} ${index} ${written}`)
      return list[turn % list.length] ?? ''
    })
    let place = 0
    const text = written.replace(/\[.*?\]/g, () => chosen[place++] ?? '')
    const told = bills.replace(/\$(\d)/g, (_, number) => chosen[Number(number) - 1] ?? '')
    return { kind, text, bills: told.split(' ').filter(Boolean).map(billOf), isKept }
  })
  return variants.filter(({ text }, index) => variants.findIndex((other) => other.text === text) === index)
}

const form = /^([+-][\d.]+)(?::([^@*]*))?(?:@([^*]*))?(?:\*(partner|both))?$/

function billOf(bill: string): ExampleBill {
  const [, amount, name = '', day = '', owner] = bill.match(form) ?? []
  if (!amount) throw new Error(`"${bill}" is no bill`)
  return { amount: Math.round(Number(amount) * 100), name, day, owner: owner as Owner | undefined }
}
