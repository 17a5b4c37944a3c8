import { getStoreValue, StoreBox, setStoreValue } from './StoreBox'
import { single } from './single'

export interface AppLocale {
  language: string
  script: string
  country: string
}

export const simplifiedChinese: AppLocale = { language: 'zh', script: 'Hans', country: 'CN' }

/** The language of the app's texts. The app fixes it at its start, whatever the phone's language is. */
export class AppLocaleManager {
  private readonly box = new StoreBox('prefs.store')
  private readonly storeKey = 'app_language'

  applyAppLanguage({ language, script, country }: AppLocale): void {
    setStoreValue([language, script, country].join('_'), this.storeKey, this.box)
  }

  /** As the server is told it with each call. */
  get appLocaleParam(): string {
    return getStoreValue('en_US', this.storeKey, this.box)
  }
}

export const appLocaleManager = single(() => new AppLocaleManager())
