import { formatPlaceholders } from '../../../shared/placeholders'
import { type AppLocale, appLocaleManager } from '../AppLocaleManager'
import { single } from '../single'
import { texts as english, type PackageName, type PackageTexts } from './en'
import { currentLanguage, loadNameOf, resolveLocaleName } from './localeNames'
import { texts as chinese } from './zh_Hans_CN'

const tables = {
  en: async () => ({ texts: english as PackageTexts }),
  es: () => import('./es'),
  ja: () => import('./ja'),
  ko: () => import('./ko'),
  th: () => import('./th'),
  // The app's own language: each start needs it.
  zh_Hans_CN: async () => ({ texts: chinese }),
  zh_Hant: () => import('./zh_Hant'),
}
export type TableName = keyof typeof tables
export const tableNames = Object.keys(tables) as TableName[]

const loaded = single(() => ({ name: 'en' as TableName, texts: english as PackageTexts }))

/** Whether there are texts for the language, whatever its script and country. */
export function isSupportedLocale({ language }: AppLocale): boolean {
  return tableNames.some((name) => name.split('_')[0] === currentLanguage(language))
}

const isTable = (name: string): name is TableName => name in tables

/** For a language without texts the earlier ones stay. "en" serves every English; Chinese needs its script and country. */
export async function loadPackageTexts(wanted: AppLocale): Promise<void> {
  const locale = loadNameOf(wanted)
  const name = resolveLocaleName(locale, isTable)
  if (!name) return
  const current = loaded()
  current.name = name
  const { texts } = await tables[name]()
  // Another language may have been asked for meanwhile.
  if (current.name !== name) return
  current.texts = texts
  appLocaleManager().currentMessageLocale = locale
}

/** The chat, login, help and upgrade packages speak the language of the app. */
export function followAppLanguage(): void {
  appLocaleManager().addLocaleListener((locale) => void loadPackageTexts(locale))
}

/** A text of a package; the English one while there is no other. */
export function packageText<Name extends PackageName>(
  name: Name,
  key: keyof PackageTexts[Name],
  ...values: (string | number)[]
): string {
  return formatPlaceholders(loaded().texts[name]?.[key] ?? english[name][key], values)
}
