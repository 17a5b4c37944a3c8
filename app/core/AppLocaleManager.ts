import { StoreBox, setStoreValue } from './StoreBox'
import { single } from './single'

export interface AppLocale {
  language: string
  script?: string
  country?: string
}

export const simplifiedChinese: AppLocale = { language: 'zh', script: 'Hans', country: 'CN' }

const codesOf = ({ language, script, country }: AppLocale) => [language, script, country]
const nameOf = (locale: AppLocale) => codesOf(locale).filter(Boolean).join('_')

/** Of the names of languages only those with Chinese scripts are taken apart. */
export function localeFromCode(code: string): AppLocale {
  if (code === nameOf(simplifiedChinese)) return simplifiedChinese
  return code.includes('zh_Hant') ? { language: 'zh', script: 'Hant' } : { language: code }
}

/** The language of the app's texts. The app fixes it at its start, whatever the phone's language is. */
export class AppLocaleManager {
  /** Names the last language that had texts. The server is told it with each call. */
  currentMessageLocale = 'en_US'
  private readonly listeners: ((locale: AppLocale) => void)[] = []

  get currentLocale(): AppLocale {
    return localeFromCode(this.currentMessageLocale)
  }

  /** For whoever has texts of its own. */
  addLocaleListener(listener: (locale: AppLocale) => void): void {
    this.listeners.push(listener)
  }

  applyAppLanguage(locale: AppLocale): void {
    console.debug(`xxx=>save:${nameOf(this.currentLocale)},prepare change to ${nameOf(locale)}`)
    if (String(codesOf(this.currentLocale)) === String(codesOf(locale))) return
    setStoreValue(nameOf(locale), 'app_language', new StoreBox('prefs.store'))
    for (const listener of this.listeners) listener(locale)
  }
}

export const appLocaleManager = single(() => new AppLocaleManager())
