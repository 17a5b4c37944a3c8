import type { JsonObject } from '../../../../shared/json'
import { HomeBannerModel } from '../../../../shared/records/home'
import { textForm } from '../../../../shared/textForm'
import { trackEvent } from '../../../core/analytics'
import { BaseViewModel } from '../../../core/BaseViewModel'
import { getLogger } from '../../../core/log'
import { Observable } from '../../../core/Observable'
import { apiGet } from '../../../net/apiRequest'
import { userService } from '../../account/UserService'
import { BookFollower } from '../../book/BookFollower'
import { openHomeLink } from '../entries/openHomeLink'
import { filterAnalysisEntries, loadCachedBanners, saveHomeBannerCache } from '../homeContentCache'

const firstBanners = () => (userService().isMatched() ? loadCachedBanners() : [])

/** The banners of somebody with a partner. */
export class HomeBannersVM extends BaseViewModel {
  readonly banners = new Observable<readonly HomeBannerModel[]>(firstBanners())
  private readonly follower = new BookFollower<JsonObject[]>({
    question: () => (userService().getFriendInfo() ? 'banners' : null),
    ask: () => apiGet<JsonObject[]>('/banner/list'),
    show: (list) => {
      this.banners.value = filterAnalysisEntries(list.map(HomeBannerModel.fromJson))
      saveHomeBannerCache(this.banners.value)
    },
    forget: () => {
      this.banners.value = firstBanners()
    },
  })

  override initViewModel(): void {
    this.watchObservables([this.banners])
    this.keep(this.follower.follow())
  }

  reload(): Promise<boolean> {
    return this.follower.load()
  }

  openHomeBanner = async (banner: HomeBannerModel): Promise<void> => {
    try {
      if (!banner.name) throw new Error('it has no name')
      trackEvent('home_banner_ck', { banner_name: banner.name })
      await openHomeLink(banner.url, banner.route)
    } catch (error) {
      getLogger('HomeMainVM').warning(`banner跳转失败: ${textForm('HomeBannerModel', banner)}`, error)
    }
  }
}
