import { type JsonObject, jsonMapOf, readJsonList } from '../../../../shared/json'
import { FeatureEntryListModel, type FeatureEntryModel } from '../../../../shared/records/home'
import { TMMessageBodyType } from '../../../../shared/records/message'
import { textForm } from '../../../../shared/textForm'
import { trackEvent } from '../../../core/analytics'
import { BaseViewModel } from '../../../core/BaseViewModel'
import { getLogger } from '../../../core/log'
import { Observable } from '../../../core/Observable'
import { getStoreValue, setStoreValue } from '../../../core/StoreBox'
import { commonStore } from '../../../core/stores'
import { apiGet } from '../../../net/apiRequest'
import { userService } from '../../account/UserService'
import { userStore } from '../../account/UserStore'
import { BookFollower } from '../../book/BookFollower'
import { openPartnerMatch } from '../../match/openPartnerMatch'
import { filterAnalysisEntries, loadCachedFeatures, saveHomeFeatureCache } from '../homeContentCache'
import { trackHomeClick } from '../trackHomeClick'
import { countHomeLaunch } from './countHomeLaunch'
import { openHomeLink } from './openHomeLink'

const log = getLogger('HomeMainVM')
const matchFreeFeatureRoutes = ['/assistant', '/assistant_target_guidance', '/welfare_center']
/** Somebody new sees no marks on these yet. */
const badgeGatedFeatureIds = [1, 6, 10]
const welfareId = 10
/** Of the red dots that stay until the first tap. */
const redDotKeys: Record<string, string> = {
  '/home/multiple': 'home_lazy_bill_red_state',
  '/welfare_center': 'online_earning_red_state',
}

/** One of which the server doesn't say whether it shows does. */
const ShownEntries = {
  fromJson: (json: JsonObject) =>
    FeatureEntryListModel.fromJson({
      list: readJsonList(json, 'list').filter((entry) => jsonMapOf(entry).is_show !== false),
    }),
}

/** What some pages are told when a shortcut opens them. */
const featureRouteExtras = {
  '/home/multiple': { from: 'home' },
  '/butler/butler_v2': { isShowScreenshot: false },
  '/welfare_center': { from: '金刚区' },
}

/** Each person on this phone takes the tags away for oneself. */
const featureTagKey = ({ id }: FeatureEntryModel) =>
  `feature_${id}_tag_status_${userService().currentUserId() ?? 0}`

/** The shortcuts below the month card, and whether marks may show. The server changes them while the app runs. */
export class FeatureEntriesVM extends BaseViewModel {
  readonly features = new Observable<readonly FeatureEntryModel[]>(loadCachedFeatures())
  /** Unread counts, and the marks of some shortcuts. */
  readonly showUnreadBadge = new Observable(false)
  private readonly entries = new BookFollower<FeatureEntryListModel>({
    ask: () => apiGet('/feature/list', ShownEntries),
    show: ({ list }) => {
      const shown = filterAnalysisEntries(list ?? [])
      this.features.value = shown
      saveHomeFeatureCache(shown)
    },
    forget: null,
    concerns: ({ type }) => type === TMMessageBodyType.kingdom,
    followsBills: false,
    isDebounced: true,
  })

  override initViewModel(): void {
    this.watchObservables([this.features, this.showUnreadBadge])
    this.keep(this.entries.follow())
    void this.countLaunch()
  }

  reload(): Promise<boolean> {
    return this.entries.load()
  }

  featureTagVisible(entry: FeatureEntryModel): boolean {
    const isKept = entry.tag_disappear === 0 || getStoreValue(true, featureTagKey(entry), commonStore())
    return entry.tag !== '' && isKept && this.mayMark(entry)
  }

  featureRedDotVisible(entry: FeatureEntryModel): boolean {
    const key = redDotKeys[entry.route]
    if (!key || !getStoreValue(true, key, commonStore()) || !this.mayMark(entry)) return false
    return entry.id !== welfareId || !getStoreValue(false, 'is_target_task_money', userStore())
  }

  openFeatureEntry = async (entry: FeatureEntryModel): Promise<void> => {
    trackHomeClick(entry.name)
    try {
      if (!entry.tracking_name) throw new Error('its event has no name')
      trackEvent(entry.tracking_name)
      if (!matchFreeFeatureRoutes.includes(entry.route) && !userService().isMatched())
        return openPartnerMatch('金刚区按钮')
      this.clearMarks(entry)
      await openHomeLink(entry.link, entry.route, featureRouteExtras)
    } catch (error) {
      log.warning(`金刚区跳转失败: ${textForm('FeatureEntryModel', entry)}`, error)
    }
  }

  private async countLaunch(): Promise<void> {
    this.showUnreadBadge.value = await countHomeLaunch()
  }

  private mayMark({ id }: FeatureEntryModel): boolean {
    return this.showUnreadBadge.value || !badgeGatedFeatureIds.includes(id)
  }

  private clearMarks(entry: FeatureEntryModel): void {
    const redDot = redDotKeys[entry.route]
    if (redDot) setStoreValue(false, redDot, commonStore())
    if (entry.tag_disappear === 1) setStoreValue(false, featureTagKey(entry), commonStore())
    this.safeNotifyListeners()
  }
}
