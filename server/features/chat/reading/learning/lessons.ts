import type { Lesson, Option } from '../../../../core/learning/Learner'
import { dayAt, namedDays } from '../days'
import { dayChoices, dayClues, daysOf } from '../daysOfBills'
import { figuresIn } from '../figures'
import { isSame, narrow } from '../Message'
import { meaningClues, meanings } from '../meaning'
import {
  beginningClues,
  beginnings,
  endingClues,
  endings,
  type Name,
  type NameQuestion,
  nowhere,
} from '../names'
import { whoseAre } from '../owner'
import { sumClues, sumsOf } from '../sums'
import { tenthClues } from '../tenths'
import { type Example, exampleDay as today } from './examples'
import type { Solved } from './solve'

const oneOf = (options: Option[], right: boolean[]): Lesson[] =>
  right.includes(true) && right.includes(false)
    ? [{ options, isRight: (index) => right[index] === true }]
    : []

/** Taught only by amounts that are right either way. */
export function tenthLessons({ text, bills }: Example): Lesson[] {
  const lessons: Lesson[] = []
  const isTold = (value: number) => bills.some(({ amount }) => isSame(Math.abs(amount) / 100, value))
  figuresIn(narrow(text), (sentence, figure, end, value) => {
    const [withTenth, without] = [isTold(value), isTold(figure.value)]
    const clues = tenthClues(sentence, figure, end)
    if (withTenth !== without)
      lessons.push(
        ...oneOf(
          [
            { clues, answer: 0 },
            { clues, answer: 1 },
          ],
          [without, withTenth],
        ),
      )
    return !without || withTenth
  })
  return lessons
}

export function lessonsOf(solved: Solved): Lesson[] {
  const { message, example, bills } = solved
  const places = bills.flatMap((bill, place) => (bill < 0 ? [] : [place]))
  const lessons = message.figures.flatMap((_, place) => {
    const clues = meaningClues(message, place, solved.meanings)
    return oneOf(
      meanings.map((_, answer) => ({ clues, answer })),
      meanings.map((_, answer) => answer === solved.meanings[place]),
    )
  })
  const days = namedDays(message.text, today)
  const taken: Name[] = []
  const amounts = places.flatMap((place) => message.figures[place] ?? [])
  const whose = whoseAre(example.text, today, [], amounts)
  for (const [index, place] of places.entries()) {
    const bill = example.bills[bills[place] ?? 0]
    if (!bill) continue
    const sums = sumsOf(message, place, whose[index]?.isShared && bill.amount < 0)
    const sum = solved.sums[place]
    lessons.push(
      ...oneOf(
        sums.map((one) => ({ clues: sumClues(message, place, solved.meanings, one) })),
        sums.map(({ way, other }) => way === sum?.way && other === sum.other),
      ),
    )
    if (bill.name !== undefined)
      lessons.push(
        ...nameLessons({ message, place, bills: places, taken: [...taken] }, narrow(bill.name), taken),
      )
    const wanted = (solved.days[place] ?? []).map((day) => (day ? dayAt(narrow(day), 0, today)?.day : today))
    const choices = dayChoices(message.text, days)
    lessons.push(
      ...oneOf(
        choices.map((choice) => ({ clues: dayClues(message, place, places, days, choice, today) })),
        choices.map((choice) => daysOf(choice, today).join() === wanted.join()),
      ),
    )
  }
  return lessons
}

function nameLessons(question: NameQuestion, name: string, taken: Name[]): Lesson[] {
  const { text, figures } = question.message
  const figure = figures[question.place]
  const all = beginnings(question)
  const distance = (at: number) =>
    figure && at < figure.from ? figure.from - at - name.length : (at - (figure?.to ?? 0)) * 1.2
  const from = name
    ? all.filter((at) => text.startsWith(name, at)).sort((one, other) => distance(one) - distance(other))[0]
    : nowhere
  if (from === undefined) return []
  const beginning = oneOf(
    all.map((at) => ({ clues: beginningClues(question, at) })),
    all.map((at) => at === from),
  )
  if (from === nowhere) return beginning
  taken.push({ from, to: from + name.length })
  const ends = endings(question, from)
  const ending = oneOf(
    ends.map((to) => ({ clues: endingClues(question, from, to) })),
    ends.map((to) => to === from + name.length),
  )
  return [...beginning, ...ending]
}
