import type { SubmitType } from '../../../../shared/records/feedback'
import { BaseViewModel } from '../../../core/BaseViewModel'
import { appRouter } from '../../../core/router'
import { sopConfig } from '../SopHostConfig'

export class FeedbackCompleteViewModel extends BaseViewModel {
  constructor(readonly kind: SubmitType) {
    super()
  }

  override onSystemBack(): boolean {
    goBackToSopHome()
    return true
  }
}

/** Past the form that was sent, to the questions or the home page, whichever it was opened from. */
export function goBackToSopHome(): void {
  const router = sopConfig().router?.() ?? appRouter()
  const { homeRoute } = sopConfig()
  const isEnd = (path: string | undefined) => path === '/sop_home' || path === homeRoute
  if (!router.getSnapshot().some(({ state }) => isEnd(state.path))) return void router.go(homeRoute)
  while (!isEnd(router.top?.state.path)) router.pop()
}
