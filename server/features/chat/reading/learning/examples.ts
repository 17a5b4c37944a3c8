import { readdirSync, readFileSync } from 'node:fs'
import { parse } from 'node:path'
import { hashOf } from '../../../../core/learning/LinearModel'
import { numberOf } from '../figures'
import type { Owner } from '../owner'

export interface ExampleBill {
  /** cents, below zero for an expense */
  amount: number
  /** Empty where nothing in the message says what it was; not known of all. */
  name: string | undefined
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

const form = /^([+-])([^:@*]+)(?::([^@*]*))?(?:@([^*]*))?(?:\*(partner|both))?$/

function billOf(bill: string): ExampleBill {
  const [, sign, sum = '', name, day = '', owner] = bill.match(form) ?? []
  const amount = Math.round(worked(sum) * 100)
  if (!sign || !(amount > 0)) throw new Error(`"${bill}" is no bill`)
  return { amount: sign === '+' ? amount : -amount, name, day, owner: owner as Owner | undefined }
}

/** "45×两" is 90: a sum may be told as it is worked out, from the left to the right. */
function worked(sum: string): number {
  const [first = '', ...steps] = sum.split(/(?=[×÷−])/)
  return steps.reduce((value, step) => {
    const other = numberOf(step.slice(1)) ?? Number.NaN
    return step[0] === '×' ? value * other : step[0] === '÷' ? value / other : value - other
  }, numberOf(first) ?? Number.NaN)
}
