import type { AppLocale } from '../AppLocaleManager'

const aliases = [
  ['iw', 'he'],
  ['fil', 'tl'],
  ['in', 'id'],
  ['no', 'nb'],
]
const aliasOf = (name: string) =>
  aliases.find((pair) => pair.includes(name))?.find((one) => one !== name) ?? name

/** Language and region of a name such as "en-us"; "zh_Hans_CN" has none in this sense. */
const partsOf = (name: string) => /^([^_-]{2,3})[_-](.*)$/s.exec(name)?.slice(1)

/** "en-us" as "en_US"; what has a script stays. */
export function canonicalLocaleName(name: string): string {
  const [language, region = ''] = (name.length >= 5 && partsOf(name)) || []
  return language ? `${language}_${region.length > 3 ? region : region.toUpperCase()}` : name
}

function languageOf(name: string): string {
  const [language] = partsOf(name) ?? []
  return language?.toLowerCase() ?? (name.length < 4 ? name.toLowerCase() : name)
}

/** The first name for a language that is there. */
export function resolveLocaleName<Name extends string>(
  name: string,
  isThere: (candidate: string) => candidate is Name,
): Name | undefined {
  const canonical = canonicalLocaleName(name)
  const language = languageOf(name)
  const others = [name, language, canonical].map(aliasOf)
  return [name, canonical, language, ...others, 'fallback'].find(isThere)
}

/** Some codes had others before: "iw" is "he" now, and the region "BU" is "MM". */
export const currentLanguage = (code: string): string =>
  /^[a-z]{2,3}$/i.test(code) ? new Intl.Locale(code).language : code

const currentRegion = (code: string) =>
  /^[a-z]{2}$/i.test(code) ? new Intl.Locale(`und-${code}`).region : code

/** Under which a locale's texts are looked for. Without a country the language alone counts. */
export function loadNameOf({ language, script, country }: AppLocale): string {
  const parts = country
    ? [currentLanguage(language), script, currentRegion(country)]
    : [currentLanguage(language)]
  return canonicalLocaleName(parts.filter(Boolean).join('_'))
}
