import { chancesOf, type LinearModel } from '../../../core/learning/LinearModel'
import { cut } from './cut'
import { type NamedDay, namedDays, paidOn } from './days'
import { dayChoices, dayClues, daysOf } from './daysOfBills'
import type { Figure, IsTenth } from './figures'
import { isSame, type Message, messageOf, narrow } from './Message'
import { meaningClues, meanings } from './meaning'
import { type Name, nameOf } from './names'
import { type Whose, whoseAre } from './owner'
import { sumClues, sumsOf } from './sums'
import { tenthClues } from './tenths'

export interface ReadFigure {
  figure: Figure
  meaning: (typeof meanings)[number]
  /** How likely all is right that was found out about it. */
  chance: number
  /** What the bill costs, in cents. */
  cents: number
  name: string
  /** More than one where it was paid on each of them. */
  days: string[]
  whose: Whose
}

const ofNobodyElse: Whose = { owner: 'self', isShared: false, isBetween: false }

const mostLikely = (chances: number[]) => chances.indexOf(Math.max(...chances))

/** Whether "块5" tells tenths, as the model sees it. */
export const tenthsBy =
  (model: LinearModel): IsTenth =>
  (text, figure, end) => {
    const clues = tenthClues(text, figure, end)
    return model.scoreOf(clues, 1) >= model.scoreOf(clues, 0)
  }

/** By their length: the models know these, and no 一鸣 or 三三. */
const knownPartners = ['', '', '老公', '我老公', '我家老公']

/** Each character keeps its place. */
function withKnownPartner(sentence: string, today: string, names: string[]): string {
  const called = new Set(names.map(narrow))
  return cut(sentence, today, names, [])
    .map(({ text }) => (called.has(text) && knownPartners[text.length]) || text)
    .join('')
}

export function readFigures(
  model: LinearModel,
  sentence: string,
  today: string,
  partnerNames: string[],
): ReadFigure[] {
  const told = partnerNames.length > 0 ? withKnownPartner(sentence, today, partnerNames) : sentence
  const message = messageOf(told, tenthsBy(model))
  const found: number[] = []
  const sure: number[] = []
  for (const place of message.figures.keys()) {
    const clues = meaningClues(message, place, found)
    const chances = chancesOf(meanings.map((_, answer) => model.scoreOf(clues, answer)))
    const best = mostLikely(chances)
    found.push(best)
    sure.push(chances[best] ?? 0)
  }
  const bills = found.flatMap((meaning, place) => (meaning ? [place] : []))
  const amounts = bills.map((place) => message.figures[place])
  // In "打车20日用品35" nobody speaks of the 20th.
  const said = namedDays(message.text, today).filter(
    (day) => !amounts.some((amount) => amount && amount.from < day.to && amount.to > day.from),
  )
  // In "昨天交了元旦活动费45" the feast that is to come says what was paid for.
  const past = said.filter((named) => paidOn(named, today) === named.day)
  const days = past.length > 0 ? past : said.map((named) => ({ ...named, day: paidOn(named, today) }))
  const whose = whoseAre(
    sentence,
    today,
    partnerNames,
    amounts.filter((amount) => amount !== undefined),
  )
  const taken: Name[] = []
  return message.figures.map((figure, place) => {
    const meaning = meanings[found[place] ?? 0] ?? 'none'
    const chance = sure[place] ?? 0
    const cents = Math.round(figure.value * 100)
    if (meaning === 'none')
      return { figure, meaning, chance, cents, name: '', days: [today], whose: ofNobodyElse }
    const itsWhose = whose[bills.indexOf(place)] ?? ofNobodyElse
    const isWhole = itsWhose.isShared && meaning === 'expense'
    const sum = amountOf(model, message, place, found, isWhole)
    const name = nameOf(model, { message, place, bills, taken })
    if (name) taken.push(name)
    return {
      figure,
      meaning,
      chance: chance * sum.chance,
      cents: sum.cents,
      name: name ? sentence.slice(name.from, name.to) : '',
      days: daysFor(model, message, place, bills, days, today),
      whose: itsWhose,
    }
  })
}

function amountOf(model: LinearModel, message: Message, place: number, found: number[], isWhole: boolean) {
  const sums = sumsOf(message, place, isWhole)
  const chances = chancesOf(sums.map((sum) => model.scoreOf(sumClues(message, place, found, sum))))
  const value = sums[mostLikely(chances)]?.value ?? 0
  // Several ways may lead to the same amount.
  const chance = sums.reduce(
    (all, sum, index) => all + (isSame(sum.value, value) ? (chances[index] ?? 0) : 0),
    0,
  )
  return { cents: Math.round(value * 1000) / 10, chance }
}

function daysFor(
  model: LinearModel,
  message: Message,
  place: number,
  bills: number[],
  days: NamedDay[],
  today: string,
): string[] {
  if (days.length === 0) return [today]
  const choices = dayChoices(message.text, days)
  const scores = choices.map((choice) => model.scoreOf(dayClues(message, place, bills, days, choice, today)))
  return daysOf(choices[mostLikely(scores)] ?? {}, today)
}
