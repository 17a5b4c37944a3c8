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
      .map((line) => exampleOf(parse(file).name, line)),
  )
}

function exampleOf(kind: string, line: string): Example {
  const [written = '', bills = ''] = line.split('\t')
  const text = written.replaceAll('\\n', '\n')
  const isKept = hashOf(text) % 10 === 0
  return { kind, text, bills: bills.split(' ').filter(Boolean).map(billOf), isKept }
}

const form = /^([+-][\d.]+)(?::([^@*]*))?(?:@([^*]*))?(?:\*(partner|both))?$/

function billOf(bill: string): ExampleBill {
  const [, amount, name = '', day = '', owner] = bill.match(form) ?? []
  if (!amount) throw new Error(`"${bill}" is no bill`)
  return { amount: Math.round(Number(amount) * 100), name, day, owner: owner as Owner | undefined }
}
