import { type JsonObject, readJsonStringList } from '../../../shared/json'
import { getOnlineConfig } from '../../core/onlineConfig'
import { imagePreloadRegistry } from '../../ui/ImagePreloadRegistry'

/** The pictures that invite to match, by their addresses. */
export function loadMatchBannerConfig(): string[] {
  return readJsonStringList(getOnlineConfig<JsonObject>('match_banner', {}), 'match_banner')
}

/** Each run adds its own pictures: those of an earlier configuration may still show. */
export async function preloadMatchBanner(): Promise<void> {
  const registry = imagePreloadRegistry()
  registry.providers.set(`match_banner ${registry.providers.size}`, loadMatchBannerConfig())
  await registry.preloadRegistryImages()
}
