import { Learner, teach } from '../../../../core/learning/Learner'
import { cluesOf } from '../clues'
import type { NameExample } from './examples'

export function learnNames(examples: NameExample[]): Learner {
  const learner = new Learner()
  teach(
    learner,
    examples.map(({ row, areRight }) => ({
      options: cluesOf(row).map((clues) => ({ clues })),
      isRight: (index) => areRight[index] ?? false,
    })),
  )
  return learner
}
