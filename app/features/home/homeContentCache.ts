import { isJsonObject } from '../../../shared/json'
import type { RecordType } from '../../../shared/record'
import { FeatureEntryModel, HomeBannerModel } from '../../../shared/records/home'
import { plainText } from '../../../shared/textForm'
import { getLogger } from '../../core/log'
import { getStoreValue, setStoreValue } from '../../core/StoreBox'
import { commonStore } from '../../core/stores'

const featuresKey = 'home_feature_info'
const bannersKey = 'home_banner_info'

/** What the home page showed last. It shows again at the next start, before the server has answered. */
function loadCached<Item extends { route: string }>(
  key: string,
  type: RecordType<Item>,
  what: string,
): Item[] {
  try {
    const stored: unknown = JSON.parse(getStoreValue('[]', key, commonStore()))
    getLogger('HomeMainVM').info(`读取${what}缓存成功 data:${plainText(stored)}`)
    return Array.isArray(stored) ? filterAnalysisEntries(stored.filter(isJsonObject).map(type.fromJson)) : []
  } catch {
    return []
  }
}

export const loadCachedFeatures = () => loadCached(featuresKey, FeatureEntryModel, '金刚区')
export const loadCachedBanners = () => loadCached(bannersKey, HomeBannerModel, 'banner')

export const saveHomeFeatureCache = (features: readonly FeatureEntryModel[]) =>
  setStoreValue(features.map(FeatureEntryModel.toJson), featuresKey, commonStore())
export const saveHomeBannerCache = (banners: readonly HomeBannerModel[]) =>
  setStoreValue(banners.map(HomeBannerModel.toJson), bannersKey, commonStore())

/** The analyses of reports open from the reports alone. */
export function filterAnalysisEntries<Entry extends { route: string }>(entries: readonly Entry[]): Entry[] {
  return entries.filter(({ route }) => !pathOf(route).startsWith('/report/analysis_'))
}

/** Also of a whole address, such as "fenmo://app/report/analysis_year". */
const pathOf = (route: string) => (URL.canParse(route) ? new URL(route).pathname : route)
