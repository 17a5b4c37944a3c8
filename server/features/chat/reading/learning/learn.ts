import { Learner, teach } from '../../../../core/learning/Learner'
import type { LinearModel } from '../../../../core/learning/LinearModel'
import { tenthsBy } from '../Reader'
import type { Example } from './examples'
import { lessonsOf, tenthLessons } from './lessons'
import { solve } from './solve'

/** Fewer, and it is unsure of messages that it has learned from. */
const rounds = 11

/** What tells tenths comes first: without it many amounts can't be worked out. */
export function learn(examples: Example[]): LinearModel & { weights: Float32Array } {
  const learner = new Learner()
  teach(learner, examples.flatMap(tenthLessons), rounds)
  const isTenth = tenthsBy(learner)
  teach(
    learner,
    examples.flatMap((example) => {
      const solved = solve(example, isTenth)
      return solved ? lessonsOf(solved) : []
    }),
    rounds,
  )
  return learner
}
