import type { Generated, Insertable, Selectable } from 'kysely'

type Id = Generated<number>
/** 0 or 1; SQLite has no truth values. */
type Flag = Generated<number>

export interface UserTable {
  id: Id
  phone: string
  nickname: string
  avatar: Generated<string>
  gender: Generated<number>
  birthday: Generated<string>
  match_code: string
  /** 1 once the person has sent a profile. */
  is_registered: Flag
  registered_at: string
}

/** A sign-in. Only the hash of its token is kept. */
export interface SessionTable {
  token_hash: string
  user_id: number
  started_at: string
  ended_at: string | null
}

export interface SmsCodeTable {
  id: Id
  phone: string
  code_hash: string
  /** ms since the epoch */
  expires_at: number
  tries_left: number
}

/** What is allowed only so often: codes sent to a number, wrong match codes of a user. */
export interface AttemptTable {
  kind: string
  subject: string
  /** ms since the epoch */
  at: number
}

export interface PairTable {
  id: Id
  started_at: string
  start_day: Generated<number>
  national_flag: Generated<string>
  currency_code: Generated<string>
  currency_symbol: Generated<string>
}

export interface PairMemberTable {
  pair_id: number
  user_id: number
  ended_at: string | null
}

export interface CategoryTable {
  id: Id
  flow_type: string
  name: string
  /** The file of its picture below /icons/. */
  picture: string
  sort: number
}

export interface BillTable {
  id: Id
  /** None until its author has a partner. */
  pair_id: number | null
  author_id: number
  /** Who entered or changed it last. */
  acted_by: number
  /** None for a shared bill. */
  owner_id: number | null
  flow_type: string
  /** cents */
  amount: number
  category_id: number
  category_name: string
  category_icon: string
  remark: string
  day: string
  flow_time: string
  auto: Flag
  asset_id: number | null
  asset_name: string
  asset_icon: string
  /** A JSON list of addresses. */
  images: string
  /** The call that made it: repeated, it doesn't make another. */
  request_id: string
}

export interface LiveMessageTable {
  id: Id
  user_id: number
  text: string
  at: number
}

export interface Schema {
  user: UserTable
  session: SessionTable
  sms_code: SmsCodeTable
  attempt: AttemptTable
  pair: PairTable
  pair_member: PairMemberTable
  category: CategoryTable
  bill: BillTable
  live_message: LiveMessageTable
}

export type User = Selectable<UserTable>
export type Pair = Selectable<PairTable>
export type Bill = Selectable<BillTable>
export type NewBill = Insertable<BillTable>
export type Category = Selectable<CategoryTable>
