import { readAppTypesConfig } from '../../category/categoryConfig'

const drawn = 5

/** Some of the server's words in any order; none when there is no choice. */
export function randomCharacterDescription(): string {
  const keywords = readAppTypesConfig()?.keeper_character_keywords ?? []
  if (keywords.length <= drawn) return ''
  const shuffled = keywords.map((word) => ({ word, place: Math.random() })).sort((a, b) => a.place - b.place)
  return shuffled
    .slice(0, drawn)
    .map(({ word }) => word)
    .join('、')
}
