import { isJsonObject, jsonMapOf, readJsonString } from '../../../shared/json'
import { SubmitType } from '../../../shared/records/feedback'
import { manifestValue } from '../../core/manifest'
import { definePage, type FeaturePages } from '../../core/router'
import { packageText } from '../../core/texts/packageTexts'
import { userService } from '../account/UserService'
import { BugFeedbackPage } from './form/BugFeedbackPage'
import { BugFeedbackViewModel } from './form/BugFeedbackViewModel'
import { FeedbackCompletePage } from './form/FeedbackCompletePage'
import { FeedbackCompleteViewModel } from './form/FeedbackCompleteViewModel'
import { bugOption, type SopTabOption } from './form/SopTabOption'
import { SingleFeedbackPage } from './form/SopTabPage'
import { SopTabViewModel } from './form/SopTabViewModel'
import { SopHomePage } from './questions/SopHomePage'
import { SopHomeViewModel } from './questions/SopHomeViewModel'
import { FeedbackRecordsPage } from './records/FeedbackRecordsPage'
import { FeedbackRecordsViewModel } from './records/FeedbackRecordsViewModel'
import { SopWebPage } from './SopWebPage'
import { SopWebViewModel } from './SopWebViewModel'

const isSubmitType = (value: unknown): value is SubmitType =>
  SubmitType.members.some((member) => member === value)

const isOption = (value: unknown): value is SopTabOption => isJsonObject(value) && isSubmitType(value.kind)

/** The outside feedback service is told who writes. */
function feedbackService(): SopWebViewModel {
  const user = userService().getUserInfo()
  return new SopWebViewModel({
    url: manifestValue('contact/feedback'),
    title: packageText('mx_sop', 'sopSuggestionFeedback'),
    form: {
      nickname: user?.nickname ?? '',
      avatar: user?.avatar || '1',
      openid: String(user?.id ?? 0),
    },
  })
}

export const pages: FeaturePages = {
  '/sop_home': definePage({ viewModel: () => new SopHomeViewModel(), view: SopHomePage }),
  '/sop_home/sop_recored': definePage({
    viewModel: () => new FeedbackRecordsViewModel(),
    view: FeedbackRecordsPage,
  }),
  /** Takes a `SopTabOption`. */
  '/sop_home/sop_bug': definePage({
    viewModel: ({ extra }) => new SopTabViewModel(isOption(extra) ? extra : bugOption),
    view: SingleFeedbackPage,
  }),
  '/sop_home/sop_bug_main': definePage({
    viewModel: () => new BugFeedbackViewModel(),
    view: BugFeedbackPage,
  }),
  /** Takes a `SubmitType`. */
  '/sop_home/sop_comlete': definePage({
    viewModel: ({ extra }) => new FeedbackCompleteViewModel(isSubmitType(extra) ? extra : SubmitType.bug),
    view: FeedbackCompletePage,
  }),
  /** Takes {url, title}. */
  '/sop_home/web': definePage({
    viewModel({ extra }) {
      const page = jsonMapOf(extra)
      const title = readJsonString(page, 'title') || 'web'
      return new SopWebViewModel({ url: readJsonString(page, 'url'), title })
    },
    view: SopWebPage,
  }),
  '/mine/feedback': definePage({ viewModel: feedbackService, view: SopWebPage }),
}
