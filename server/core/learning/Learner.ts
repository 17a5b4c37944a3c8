import { type Clues, chancesOf, LinearModel, placeFor, tableSize } from './LinearModel'

/** One answer of several, with what speaks for it. */
export interface Option {
  clues: Clues
  answer?: number
}

export interface Lesson {
  options: Option[]
  /** Which of them are right. */
  isRight: (index: number) => boolean
}

/** Begins with nothing and gets better with each lesson. The same lessons in the same order teach the same. */
export class Learner extends LinearModel {
  private readonly steps = new Float32Array(tableSize)

  constructor(override readonly weights = new Float32Array(tableSize)) {
    super(weights)
  }

  learn({ options, isRight }: Lesson, rate: number): void {
    const chances = chancesOf(options.map(({ clues, answer }) => this.scoreOf(clues, answer)))
    const hits = chances.map((chance, index) => (isRight(index) ? chance : 0))
    const hit = hits.reduce((sum, chance) => sum + chance, 0)
    if (hit === 0) return
    for (const [index, { clues, answer = 0 }] of options.entries()) {
      const error = (chances[index] ?? 0) - (hits[index] ?? 0) / hit
      if (Math.abs(error) > 0.0003) this.move(clues, answer, error, rate)
    }
  }

  private move({ places, volumes }: Clues, answer: number, error: number, rate: number): void {
    const { weights, steps } = this
    for (let index = 0; index < places.length; index += 1) {
      const place = placeFor(places[index] as number, answer)
      const change = error * (volumes[index] as number)
      const step = (steps[place] as number) + change * change
      steps[place] = step
      weights[place] = (weights[place] as number) - (rate * change) / Math.sqrt(step + 0.1)
    }
  }
}

/** A fixed shuffle: learning gives the same on each machine. */
export function shuffled<Item>(items: Item[], round: number): Item[] {
  const mixed = [...items]
  let seed = round + 1
  for (let index = mixed.length - 1; index > 0; index -= 1) {
    seed = (Math.imul(seed, 1_664_525) + 1_013_904_223) >>> 0
    const other = seed % (index + 1)
    const item = mixed[index] as Item
    mixed[index] = mixed[other] as Item
    mixed[other] = item
  }
  return mixed
}

const usualRounds = 8
const firstRate = 0.1
/** What was said fewer times tells nothing about what others will write. */
const fewest = 7

export function teach(learner: Learner, lessons: Lesson[], rounds = usualRounds): void {
  const counts = new Uint8Array(tableSize)
  const all = new Set(lessons.flatMap(({ options }) => options.map(({ clues }) => clues)))
  for (const { places } of all)
    for (const place of places) counts[place] = Math.min(255, (counts[place] ?? 0) + 1)
  for (const clues of all) clues.keep((place) => (counts[place] ?? 0) >= fewest)
  for (let round = 0; round < rounds; round += 1)
    for (const lesson of shuffled(lessons, round))
      learner.learn(lesson, firstRate * (1 - (round / rounds) * 0.8))
}
