import type { readText } from '../../readSentence'
import { dayAt, paidOn } from '../days'
import { type Example, exampleDay } from './examples'

/** How a message was read: with a wrong bill, without one that it should make, or with a question in place of a bill. */
const outcomes = ['right', 'wrong', 'lacking', 'asked'] as const

type Score = Record<(typeof outcomes)[number] | 'all' | 'names' | 'named', number>

type Read = ReturnType<typeof readText>

function dayOf(day: string): string {
  const named = day && dayAt(day, 0, exampleDay)
  return named ? paidOn(named, exampleDay) : exampleDay
}

/** One of the two may say more: "体检" and "体检费". */
const isAsGood = (one: string, other: string) =>
  one === other || (Math.min(one.length, other.length) > 1 && (one.includes(other) || other.includes(one)))

export function rate({ bills }: Example, read: Read) {
  const wanted = [...bills]
  let isWrong = false
  let names = 0
  for (const { amount, flowType, remark, day, owner } of read.bills) {
    const signed = flowType === 'income' ? amount : -amount
    const place = wanted.findIndex(
      (bill) => bill.amount === signed && dayOf(bill.day) === day && (bill.owner ?? owner) === owner,
    )
    const [bill] = place < 0 ? [] : wanted.splice(place, 1)
    if (!bill) isWrong = true
    else if (bill.name && isAsGood(bill.name, remark)) names += 1
  }
  const isAsked = read.unread.some(({ isUnclear }) => isUnclear)
  const outcome: (typeof outcomes)[number] = isWrong
    ? 'wrong'
    : isAsked
      ? 'asked'
      : wanted.length > 0
        ? 'lacking'
        : 'right'
  return {
    outcome,
    names,
    named: bills.filter(({ name }) => name).length - wanted.filter(({ name }) => name).length,
  }
}

/** Of each kind of message how many are read how, and of the bills that are right how many have a good name. */
export function scoresOf(examples: Example[], read: (text: string) => Read): Record<string, Score> {
  const scores: Record<string, Score> = {}
  for (const example of examples) {
    const { outcome, names, named } = rate(example, read(example.text))
    for (const kind of [example.kind, 'all']) {
      scores[kind] ??= { all: 0, right: 0, wrong: 0, lacking: 0, asked: 0, named: 0, names: 0 }
      const score = scores[kind]
      score.all += 1
      score[outcome] += 1
      score.named += named
      score.names += names
    }
  }
  return scores
}
