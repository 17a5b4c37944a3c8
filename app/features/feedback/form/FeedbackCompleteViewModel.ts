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

/** Past the form that was sent. Its page still asks what becomes of the other one, if something stands there. */
export function goBackToSopHome(): void {
  const router = appRouter()
  router.pop()
  if (!router.systemBack()) void router.go(sopConfig().homeRoute)
}
