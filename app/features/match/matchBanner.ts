import { type JsonObject, readJsonStringList } from '../../../shared/json'
import { getOnlineConfig } from '../../core/onlineConfig'
import { imagePreloadRegistry } from '../../ui/ImagePreloadRegistry'

/** The pictures that invite to match, by their addresses. */
export function loadMatchBannerConfig(): string[] {
  return readJsonStringList(getOnlineConfig<JsonObject>('match_banner', {}), 'match_banner')
}

export async function preloadMatchBanner(): Promise<void> {
  imagePreloadRegistry().providers.set('match_banner', loadMatchBannerConfig())
  await imagePreloadRegistry().preloadRegistryImages()
}
