import { ValueNotifier } from './Observable'
import { StoreBox, setStoreValue } from './StoreBox'
import { single } from './single'

export interface AppLocale {
  language: string
  script?: string
  country?: string
}

export const simplifiedChinese: AppLocale = { language: 'zh', script: 'Hans', country: 'CN' }

const nameOf = ({ language, script, country }: AppLocale) =>
  [language, script, country].filter(Boolean).join('_')

/** The language of the app's texts. The app fixes it at its start, whatever the phone's language is. */
export class AppLocaleManager {
  readonly locale = new ValueNotifier<AppLocale>({ language: 'en', country: 'US' })

  applyAppLanguage(locale: AppLocale): void {
    if (nameOf(locale) === this.appLocaleParam) return
    setStoreValue(nameOf(locale), 'app_language', new StoreBox('prefs.store'))
    this.locale.value = locale
  }

  /** As the server is told it with each call. */
  get appLocaleParam(): string {
    return nameOf(this.locale.value)
  }
}

export const appLocaleManager = single(() => new AppLocaleManager())
