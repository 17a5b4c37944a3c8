import type { CouponModel } from '../../../shared/records/home'
import { trackEvent } from '../../core/analytics'
import { BaseViewModel } from '../../core/BaseViewModel'
import { getLogger } from '../../core/log'
import { openUrl } from '../../host/urlLauncher'

export class CouponListViewModel extends BaseViewModel {
  constructor(readonly coupons: readonly CouponModel[]) {
    super()
  }

  override initViewModel(): void {
    trackEvent('coupon_list_show')
  }

  /** In the shop's own app, or where that is missing as a web page. */
  async openCoupon(coupon: CouponModel): Promise<void> {
    trackEvent('coupon_list_ck', { coupon_name: coupon.name })
    for (const address of [coupon.schema, coupon.android_link])
      if (address && (await openUrl(address).catch(() => false))) return
    getLogger('AppLog').info(`优惠券跳转失败: ${JSON.stringify(coupon)}`)
  }
}
