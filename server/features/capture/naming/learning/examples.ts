import { readFileSync } from 'node:fs'
import { hashOf } from '../../../../core/learning/LinearModel'
import type { ToldRow } from '../clues'

export interface NameExample {
  row: ToldRow
  /** For each text, whether somebody knows the payment again by it. */
  areRight: boolean[]
  /** One in ten is never learned from: it tells how well the rest was learned. */
  isKept: boolean
}

const file = new URL('examples.tsv', import.meta.url)

/** "bank-", then each text behind the name of its column, with a "*" before those that name the payment. */
export const readNameExamples = (): NameExample[] =>
  readFileSync(file, 'utf8')
    .split('\n')
    .filter(Boolean)
    .map((line) => {
      const [kind = '', ...cells] = line.split('\t')
      return {
        row: {
          writer: kind.slice(0, -1) as ToldRow['writer'],
          isIncome: kind.endsWith('+'),
          texts: cells.map((cell) => {
            const [column = '', ...words] = cell.replace('*', '').split(' ')
            return { column, text: words.join(' ') }
          }),
        },
        areRight: cells.map((cell) => cell.startsWith('*')),
        isKept: hashOf(line) % 10 === 0,
      }
    })

export interface PhraseExample {
  text: string
  /** What tells most of it, where it is too long. */
  name: string
  isKept: boolean
}

/** "上海[老盛昌汤包]南京西路店" */
export const readPhraseExamples = (): PhraseExample[] =>
  readFileSync(new URL('phrases.txt', import.meta.url), 'utf8')
    .split('\n')
    .filter(Boolean)
    .map((line) => ({
      text: line.replace(/[[\]]/g, ''),
      name: /\[(.+)\]/.exec(line)?.[1] ?? '',
      isKept: hashOf(line) % 10 === 0,
    }))
