import { Learner, type Lesson, teach } from '../../../../core/learning/Learner'
import { Clues } from '../../../../core/learning/LinearModel'
import { cluesOf } from '../clues'
import { phrasesIn } from '../phrases'
import { cleaned } from '../shortened'
import type { NameExample, PhraseExample } from './examples'

/** They are few, and have many options each. */
const phraseRounds = 24

const aboutNames = ({ row, areRight }: NameExample): Lesson => ({
  options: cluesOf(row).map((clues) => ({ clues })),
  isRight: (index) => areRight[index] ?? false,
})

function together(some: Clues[]): Clues {
  const clues = new Clues()
  clues.places = some.flatMap(({ places }) => places)
  clues.volumes = some.flatMap(({ volumes }) => volumes)
  return clues
}

function aboutPhrases({ text, name }: PhraseExample): Lesson {
  const phrases = phrasesIn(cleaned(text))
  return {
    options: phrases.map(({ clues }) => ({ clues: together(clues) })),
    isRight: (index) => phrases[index]?.text === name,
  }
}

function taught(lessons: Lesson[], rounds?: number): Learner {
  const learner = new Learner()
  teach(learner, lessons, rounds)
  return learner
}

export const learnNames = (names: NameExample[]) => taught(names.map(aboutNames))
export const learnPhrases = (phrases: PhraseExample[]) => taught(phrases.map(aboutPhrases), phraseRounds)
