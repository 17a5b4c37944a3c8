import { definePage, type FeaturePages } from '../../core/router'
import { HabitChallengePage } from './HabitChallengePage'
import { HabitChallengeViewModel } from './HabitChallengeViewModel'

export const pages: FeaturePages = {
  '/habit_challenge': definePage({
    viewModel: () => new HabitChallengeViewModel(),
    view: HabitChallengePage,
  }),
}
