import { single } from '../core/single'
import { host } from './bridge'
import { deviceInfoMap } from './device'
import { appStoreUrl, openUrl } from './urlLauncher'

export const ratingChannelName = 'app_rating'

/** These phones only open their store by a link. */
const brandWithMarketLink = 'oneplus'

/** Leads to the app's page in the phone's store, where people can rate it. */
class StoreRating {
  private isReady = false

  /** The phone's rating service comes with the home page. */
  prepare(): void {
    this.isReady = true
  }

  async openStoreRating(): Promise<void> {
    const { brand = '', packageName: appId = '' } = deviceInfoMap()
    if (String(brand).toLowerCase().includes(brandWithMarketLink)) {
      await openUrl(appStoreUrl(appId))
    } else if (this.isReady) {
      await host.invoke(ratingChannelName, 'launchStore', { appId }).catch(() => {})
    }
  }
}

export const storeRating = single(() => new StoreRating())
