import type { SubmitType } from '../../../../shared/records/feedback'
import { BaseViewModel } from '../../../core/BaseViewModel'
import { appRouter } from '../../../core/router'
import { sopConfig } from '../SopHostConfig'
import { BugFeedbackViewModel } from './BugFeedbackViewModel'

export class FeedbackCompleteViewModel extends BaseViewModel {
  constructor(readonly kind: SubmitType) {
    super()
  }

  override onSystemBack(): boolean {
    void goBackToSopHome()
    return true
  }
}

/** Past the form that was sent. Its page still asks what becomes of the other one, if something stands there. */
export async function goBackToSopHome(): Promise<void> {
  const { homeRoute, navigatorContext = appRouter } = sopConfig()
  const router = navigatorContext()
  const isThere = () => [homeRoute, '/sop_home'].includes(router.top?.state.path ?? '')
  router.pop()
  const form = router.top?.viewModel
  if (form instanceof BugFeedbackViewModel && !(await form.leave())) return
  while (!isThere() && router.getSnapshot().length > 1) router.pop()
  if (!isThere()) await router.go(homeRoute)
}
