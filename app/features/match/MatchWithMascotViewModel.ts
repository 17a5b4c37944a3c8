import { trackEvent } from '../../core/analytics'
import { BaseViewModel } from '../../core/BaseViewModel'
import { getLogger } from '../../core/log'
import { appRouter } from '../../core/router'
import { refreshUserSession } from '../account/profileSync'
import { showMatchConfirmDialog } from './MatchConfirmDialog'
import { mascot, mascotDays } from './mascotPartner'

export class MatchWithMascotViewModel extends BaseViewModel {
  /** `from` names the place that led here. */
  constructor(private readonly from: string) {
    super()
  }

  override initViewModel(): void {
    void refreshUserSession().then((isFresh) => {
      if (!isFresh) getLogger('AppLog').info('小啾朵详情 ---> 拉取用户信息失败')
      trackEvent('trial_detail_show', { is_match: true, from: this.from })
    })
  }

  async bindMascot(): Promise<void> {
    trackEvent('trial_detail_ck')
    if (await showMatchConfirmDialog(mascot, '', { isVirtual: true, virtualDays: mascotDays }))
      appRouter().popPageOf(this)
  }
}
