import { LoginType } from '../../../shared/records/loginType'
import type { Book } from '../../core/book'
import type { Database } from '../../core/database'
import type { User } from '../../core/schema'
import { now, phoneOf } from './store'

/** What the partner may know too. */
function publicProfile(user: User) {
  return {
    id: user.id,
    nickname: user.nickname,
    avatar: user.avatar,
    gender: user.gender,
    birthday: user.birthday,
    login_type: LoginType[user.login_kind].label,
    appv: user.app_version,
    registered_at: user.registered_at,
    is_virtual: false,
    is_expired: false,
    virtual_bound: false,
    show_ocr: false,
    new_home_page: true,
    is_open_challenge: false,
  }
}

export async function myProfile(db: Database, user: User) {
  const mascotPair = await db
    .selectFrom('pair_member')
    .innerJoin('pair', 'pair.id', 'pair_id')
    .select('pair.id')
    .where('user_id', '=', user.id)
    .where('term_ends_at', 'is not', null)
    .executeTakeFirst()
  return {
    ...publicProfile(user),
    phone: (await phoneOf(db, user.id))?.slice(3),
    match_code: user.match_code,
    virtual_bound: mascotPair !== undefined,
  }
}

export function partnerProfile(partner: User, { pair }: Book) {
  const profile = publicProfile(partner)
  const end = pair?.term_ends_at
  return end ? { ...profile, is_virtual: true, is_expired: end <= now(), expired_at: end } : profile
}
