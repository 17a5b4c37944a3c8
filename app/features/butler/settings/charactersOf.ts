import type { ButlerCharacter, ButlerInfo } from '../../../../shared/records/butler'

/** The personality of a butler, as the two have described it. */
export function currentButlerCharacter(butler: ButlerInfo): ButlerCharacter | null {
  const { character_list, character_id, character_desc } = butler
  const character = character_list.find((one) => one.character_id === character_id)
  return character?.character_id && character.character_name ? { ...character, character_desc } : null
}

/** All that it may have. */
export function charactersOf(butler: ButlerInfo): ButlerCharacter[] {
  const current = currentButlerCharacter(butler)
  return butler.character_list.map((one) => (one.character_id === current?.character_id ? current : one))
}
