import { addDays } from '../../../../shared/dates'
import { Clues } from '../../../core/learning/LinearModel'
import type { NamedDay } from './days'
import { countPauses, type Message } from './Message'

const daysBetween = (from: string, to: string) => (Date.parse(to) - Date.parse(from)) / 86_400_000
const mostDaysAgo = [0, 1, 7, 31, 100]

/** When a figure may have been paid: today where the message names no day for it, or on each of several days. */
export type DayChoice = { named?: NamedDay; each?: string[] }

/** What stands between two days that are named together: nothing or a joint, or the word for all days up to the second. */
const joint = /^(?:[和跟与、,，]|([到至~～-]))?$/

export function dayChoices(text: string, days: NamedDay[]): DayChoice[] {
  const choices: DayChoice[] = [{}, ...days.map((named) => ({ named }))]
  // "昨天和前天午饭各25", "周一到周三午饭都是18"
  let run = days[0] ? [days[0].day] : []
  for (const [index, { to }] of days.entries()) {
    const next = days[index + 1]
    const [found, upTo] = (next && joint.exec(text.slice(to, next.from))) ?? []
    if (next && found !== undefined && !run.includes(next.day))
      run.push(...(upTo ? daysUpTo(next.day, run.at(-1)) : [next.day]))
    else {
      if (run.length > 1) choices.push({ each: run })
      run = next ? [next.day] : []
    }
  }
  return choices
}

const mostInRow = 31

/** Those behind the first one. */
function daysUpTo(last: string, first = last): string[] {
  const count = daysBetween(first, last)
  return count > 0 && count < mostInRow
    ? Array.from({ length: count }, (_, index) => addDays(first, index + 1))
    : [last]
}

export const daysOf = ({ named, each }: DayChoice, today: string) => each ?? [named?.day ?? today]

/** Whether a day leads to a later bill in its own clause, as in "奶茶18，昨天看牙300": what stands before it is of another day. */
const leadsOn = ({ text, figures }: Message, bills: number[], { to }: NamedDay) =>
  bills.some((bill) => {
    const { from = 0 } = figures[bill] ?? {}
    return from >= to && countPauses(text.slice(to, from)) === 0
  })

/** "昨天和前天外卖28和31": as many amounts as days. */
const sharesOf = (bills: number[], days: NamedDay[]) =>
  days.length > 1 && (bills.length === 1 ? 'one' : bills.length === days.length)

/** What speaks for it that a figure was paid then. */
export function dayClues(
  message: Message,
  place: number,
  bills: number[],
  days: NamedDay[],
  { named, each }: DayChoice,
  today: string,
): Clues {
  const { text, figures } = message
  const clues = new Clues()
  const figure = figures[place]
  if (!figure) return clues
  const earlier = days.filter(({ to }) => to <= figure.from).length
  if (each) {
    clues.add('dE')
    clues.add(`dE${sharesOf(bills, days)}`)
    for (const sign of new Set(text)) clues.add(`dE${sign}`, 0.3)
    return clues
  }
  if (!named) {
    const next = days[earlier]
    clues.add(`dO${Math.min(earlier, 1)}${next && leadsOn(message, bills, next)}`)
    clues.add(`dN${Math.min(earlier, 2)}${Math.min(days.length, 3)}`)
    clues.add('dN')
    return clues
  }
  const isBefore = named.to <= figure.from
  const between = isBefore ? text.slice(named.to, figure.from) : text.slice(figure.to, named.from)
  const crossed = bills.filter((bill) => {
    const other = figures[bill]
    return (
      other &&
      bill !== place &&
      (isBefore
        ? other.from >= named.to && other.to <= figure.from
        : other.from >= figure.to && other.to <= named.from)
    )
  }).length
  const nearer = Math.abs(days.indexOf(named) - earlier + (isBefore ? 1 : 0))
  const pauses = countPauses(between)
  const side = `${isBefore ? '<' : '>'}${Math.min(nearer, 2)}`
  const ago = mostDaysAgo.findIndex((most) => daysBetween(named.day, today) <= most)
  const words = text.slice(named.from, named.to).replace(/[\d一二三四五六七八九十]+/g, '#')
  clues.add(`ds${side}`)
  clues.add(`dm${sharesOf(bills, days)}${bills.indexOf(place) === days.indexOf(named)}`)
  clues.add(`do${side}${leadsOn(message, bills, named)}`)
  clues.add(`dc${side}${Math.min(crossed, 2)}`)
  clues.add(`dp${side}${Math.min(pauses, 3)}${Math.min(crossed, 1)}`)
  clues.add(`de${side}${earlier > 0}`)
  clues.add(`da${ago}`)
  clues.add(`dw${words}`)
  const before = `^${text.slice(0, named.from)}`
  const after = `${text.slice(named.to)}$`
  for (const length of [1, 2]) {
    clues.add(`dl${before.slice(-length)}`)
    clues.add(`dr${after.slice(0, length)}`)
    clues.add(`dR${words}${after.slice(0, length)}`)
  }
  for (let at = 0; at + 2 <= between.length && at < 20; at += 1)
    clues.add(`db${isBefore}${between.slice(at, at + 2)}`, 0.3)
  return clues
}
