import { formatPlaceholders } from '../../../shared/placeholders'
import { type AppLocale, appLocaleManager } from '../AppLocaleManager'
import { single } from '../single'
import { texts as english, type PackageName, type PackageTexts } from './en'

const tables = {
  en: async () => ({ texts: english as PackageTexts }),
  es: () => import('./es'),
  ja: () => import('./ja'),
  ko: () => import('./ko'),
  th: () => import('./th'),
  zh_Hans_CN: () => import('./zh_Hans_CN'),
  zh_Hant: () => import('./zh_Hant'),
}
export type TableName = keyof typeof tables
export const tableNames = Object.keys(tables) as TableName[]

const loaded = single(() => ({ name: 'en' as TableName, texts: english as PackageTexts }))

/** "en" serves every English; Chinese needs its script and country. */
function tableNameOf({ language, script, country }: AppLocale): TableName | undefined {
  const name = country ? [language, script, country].filter(Boolean).join('_') : language
  return tableNames.find((table) => table === name) ?? tableNames.find((table) => table === language)
}

/** For a language without texts the earlier ones stay. */
export async function loadPackageTexts(locale: AppLocale): Promise<void> {
  const name = tableNameOf(locale)
  if (!name) return
  const current = loaded()
  current.name = name
  const { texts } = await tables[name]()
  // Another language may have been asked for meanwhile.
  if (current.name === name) current.texts = texts
}

/** The chat, login, help and upgrade packages speak the language of the app. */
export function followAppLanguage(): void {
  const { locale } = appLocaleManager()
  locale.subscribe(() => void loadPackageTexts(locale.value))
}

/** A text of a package; the English one while there is no other. */
export function packageText<Name extends PackageName>(
  name: Name,
  key: keyof PackageTexts[Name],
  ...values: (string | number)[]
): string {
  return formatPlaceholders(loaded().texts[name]?.[key] ?? english[name][key], values)
}
