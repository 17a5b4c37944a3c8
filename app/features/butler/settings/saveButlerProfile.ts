import { ButlerCharacter } from '../../../../shared/records/butler'
import { apiPut } from '../../../net/apiRequest'
import { userService } from '../../account/UserService'
import { butlerService } from '../ButlerService'
import type { ButlerNames } from './ButlerSettingsViewModel'

interface Profile {
  names: ButlerNames
  character: ButlerCharacter | null
  /** Personalities that were described anew, the chosen one or not. */
  edited: ButlerCharacter[]
}

/** True when the server has taken it. What it doesn't know is sent as 0, which changes nothing. */
export async function saveButlerProfile({ names, character, edited }: Profile): Promise<boolean> {
  const { relationship_id = 0, relationship_list = [] } = butlerService().currentButlerInfo ?? {}
  const relationship = relationship_list.find((one) => one.relationship_id === relationship_id)
  const { isSuccess } = await apiPut('/api/keeper', {
    keeper_name: names.keeper_name,
    nicknames: [
      { nickname: names.self_nickname, user_id: userService().getUserInfo()?.id ?? 0 },
      { nickname: names.ta_nickname, user_id: userService().getFriendInfo()?.id ?? 0 },
    ],
    character_id: character?.character_id ?? 0,
    character_name: character?.character_name ?? '',
    character_desc: character?.character_desc ?? '',
    relationship_id: relationship?.relationship_id ?? 0,
    relationship_name: relationship?.relationship_name ?? '',
    relationship_desc: relationship?.relationship_desc ?? '',
    ...(edited.length > 0 && { character_list: edited.map(ButlerCharacter.toJson) }),
  })
  await butlerService().fetchButlerState()
  return isSuccess
}
