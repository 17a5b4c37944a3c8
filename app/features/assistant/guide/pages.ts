import { definePage, type FeaturePages } from '../../../core/router'
import { pushRoute } from '../../home/navigation'
import { AssistantExclusivePlanScreen } from '../plan/AssistantExclusivePlanScreen'
import { AssistantExclusivePlanViewModel } from '../plan/AssistantExclusivePlanViewModel'
import { AssistantGuideScreen } from './AssistantGuideScreen'
import { AssistantGuideViewModel } from './AssistantGuideViewModel'

const samplePlan = { goalText: '努力存下一笔钱', tagTitle: '攒钱自律王者', tags: ['测试标签1', '测试标签2'] }

export const pages: FeaturePages = {
  '/assistant_target_guidance': definePage({
    viewModel: () => new AssistantGuideViewModel(),
    view: AssistantGuideScreen,
  }),
  /** A sample, for developers. */
  '/assistant_exclusive_plan': definePage({
    viewModel: () =>
      new AssistantExclusivePlanViewModel(samplePlan, {
        areAnswersKept: async () => true,
        openHome: () => pushRoute('/home'),
      }),
    view: AssistantExclusivePlanScreen,
  }),
}
