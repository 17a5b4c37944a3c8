import { jsonMapOf, readJsonString } from '../../../shared/json'
import { definePage, type FeaturePages } from '../../core/router'
import { MatchWithFriendPage } from './MatchWithFriendPage'
import { MatchWithFriendViewModel } from './MatchWithFriendViewModel'
import { MatchWithMascotPage } from './MatchWithMascotPage'
import { MatchWithMascotViewModel } from './MatchWithMascotViewModel'
import { UnmatchPage } from './UnmatchPage'
import { UnmatchViewModel } from './UnmatchViewModel'

/** The name of the place that opened the page. */
const fromOf = (extra: unknown) => readJsonString(jsonMapOf(extra), 'from')

export const pages: FeaturePages = {
  '/home/match_with_friend': definePage({
    viewModel: ({ extra }) => new MatchWithFriendViewModel(fromOf(extra)),
    view: MatchWithFriendPage,
  }),
  '/home/match_with_tm': definePage({
    viewModel: ({ extra }) => new MatchWithMascotViewModel(fromOf(extra)),
    view: MatchWithMascotPage,
  }),
  '/mine/unbind': definePage({ viewModel: () => new UnmatchViewModel(), view: UnmatchPage }),
}
