import { isJsonObject, jsonMapOf, readJsonList } from '../../../shared/json'
import { CouponModel } from '../../../shared/records/home'
import { definePage, type FeaturePages } from '../../core/router'
import { AboutPage } from './AboutPage'
import { AboutViewModel } from './AboutViewModel'
import { CouponListPage } from './CouponListPage'
import { CouponListViewModel } from './CouponListViewModel'
import { CurrencySettingsPage } from './CurrencySettingsPage'
import { CurrencySettingViewModel } from './CurrencySettingViewModel'
import { MinePage } from './MinePage'
import { MineViewModel } from './MineViewModel'

export const pages: FeaturePages = {
  '/mine': definePage({ viewModel: () => new MineViewModel('minePage'), view: MinePage }),
  '/mine/about': definePage({ viewModel: () => new AboutViewModel(), view: AboutPage }),
  '/mine/currency': definePage({
    viewModel: () => new CurrencySettingViewModel(),
    view: CurrencySettingsPage,
  }),
  /** Takes {data_list}, a list of coupons. */
  '/mine/more_coupon': definePage({
    viewModel({ extra }) {
      const list = readJsonList(jsonMapOf(extra), 'data_list')
      return new CouponListViewModel(list.filter(isJsonObject).map(CouponModel.fromJson))
    },
    view: CouponListPage,
  }),
}
