import { LoginType } from '../../../shared/records/loginType'
import type { Services } from '../../core/Api'
import { shownAddress } from '../../core/addresses'
import type { Book } from '../../core/book'
import { now } from '../../core/moments'
import type { User } from '../../core/schema'
import { chatTokenOf } from '../chat/accounts'
import { phoneOf } from './store'

/** What the partner may know too. */
function publicProfile(user: User, origin: string) {
  return {
    id: user.id,
    nickname: user.nickname,
    avatar: shownAddress(user.avatar, origin),
    gender: user.gender,
    birthday: user.birthday,
    login_type: LoginType[user.login_kind].label,
    appv: user.app_version,
    registered_at: user.registered_at,
    is_virtual: false,
    is_expired: false,
    virtual_bound: false,
    show_ocr: user.show_ocr === 1,
    new_home_page: user.new_home_page === 1,
    is_open_challenge: false,
  }
}

export async function myProfile(
  { db, keys }: Pick<Services, 'db' | 'keys'>,
  user: User,
  token: string,
  origin: string,
) {
  const mascotPair = await db
    .selectFrom('pair_member')
    .innerJoin('pair', 'pair.id', 'pair_id')
    .select('pair.id')
    .where('user_id', '=', user.id)
    .where('term_ends_at', 'is not', null)
    .executeTakeFirst()
  return {
    ...publicProfile(user, origin),
    phone: (await phoneOf(db, user.id))?.slice(3),
    match_code: user.match_code,
    virtual_bound: mascotPair !== undefined,
    ...(user.im_name && { im_name: user.im_name, im_token: chatTokenOf(keys, keys.hash(token)) }),
  }
}

export function partnerProfile(partner: User, { pair }: Book, origin: string) {
  const profile = publicProfile(partner, origin)
  const end = pair?.term_ends_at
  return end ? { ...profile, is_virtual: true, is_expired: end <= now(), expired_at: end } : profile
}
