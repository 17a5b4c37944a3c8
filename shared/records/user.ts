import { enumeration, type MemberOf } from '../enumeration'
import { lenient, record, type ValueOf } from '../record'

export const GenderType = enumeration('GenderType', {
  uknown: { label: '未知' },
  boy: { label: '男' },
  girl: { label: '女' },
})
export type GenderType = MemberOf<typeof GenderType>

/** The signed-in user and, in the same form, the partner. */
export const UserProfileModel = record({
  id: lenient.optionalInt,
  nickname: lenient.optionalText,
  avatar: lenient.optionalText,
  birthday: lenient.optionalText,
  /** The position in `GenderType`. */
  gender: lenient.optionalInt,
  phone: lenient.optionalText,
  login_type: lenient.optionalText,
  appv: lenient.optionalText,
  im_name: lenient.optionalText,
  im_token: lenient.optionalText,
  /** The code that another user types to match with this one. */
  match_code: lenient.optionalText,
  group_id: lenient.optionalText,
  registered_at: lenient.optionalText,
  /** The end of a mascot partner's term. */
  expired_at: lenient.text,
  is_expired: lenient.flag,
  /** The partner is the mascot. */
  is_virtual: lenient.flag,
  virtual_bound: lenient.flag,
  show_ocr: lenient.flag,
  new_home_page: lenient.flag,
  is_open_challenge: lenient.flag,
})
export type UserProfileModel = ValueOf<typeof UserProfileModel>

export const MatchInfoModel = record({
  created_at: lenient.text,
  created_at_timestamp: lenient.int,
  /** Names the pair. */
  id: lenient.int,
})
export type MatchInfoModel = ValueOf<typeof MatchInfoModel>

const graphemes = new Intl.Segmenter('zh', { granularity: 'grapheme' })

/** How wide a nickname counts: 1 for an ASCII character, 2 for any other. */
export function nicknameWeight(text: string): number {
  let weight = 0
  for (const { segment } of graphemes.segment(text)) {
    weight += segment.length === 1 && segment.charCodeAt(0) < 128 ? 1 : 2
  }
  return weight
}

export const longestNickname = 12

/** As many whole characters of a nickname as are allowed. */
export function fittingNickname(text: string): string {
  let fitting = ''
  for (const { segment } of graphemes.segment(text)) {
    if (nicknameWeight(fitting + segment) > longestNickname) break
    fitting += segment
  }
  return fitting
}

/** As strangers may see it: the first and the last character, however long it is. */
export function maskNickname(nickname: string): string {
  const [first = '', ...rest] = nickname.trim()
  return first && `${first}****${rest.at(-1) ?? ''}`
}
