import type { Generated, Insertable, Selectable } from 'kysely'

type Id = Generated<number>
/** 0 or 1; SQLite has no truth values. */
type Flag = Generated<number>

export interface UserTable {
  id: Id
  nickname: string
  avatar: Generated<string>
  gender: Generated<number>
  birthday: Generated<string>
  /** None for the mascot and for a closed account: nobody matches with them. */
  match_code: string | null
  /** Of the app that asked for the profile last. */
  app_version: Generated<string>
  /** 1 once the person has sent a profile. */
  is_registered: Flag
  registered_at: string
  /** The way in which the person signed in last. */
  login_kind: Generated<IdentityTable['kind']>
}

/** A way to sign in. A phone number may lead to several accounts, an account of another app to one. */
export interface IdentityTable {
  user_id: number
  kind: 'phone' | 'wechat' | 'qq' | 'apple'
  subject: string
}

/** A sign-in. Only the hash of its token is kept. */
export interface SessionTable {
  token_hash: string
  user_id: number
  started_at: string
  ended_at: string | null
}

/** A token that opens nothing until the account is chosen among several, or confirmed on a new device. */
export interface WaitingSessionTable {
  token_hash: string
  user_id: number
  waits_for: 'choice' | 'device'
  /** ms since the epoch */
  expires_at: number
}

/** A device on which somebody has signed in before. */
export interface KnownDeviceTable {
  user_id: number
  device_id: string
}

export interface SmsCodeTable {
  id: Id
  purpose: 'login' | 'bind'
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
  currency_code: Generated<string>
  /** The mascot is a partner for some days; none when the partner is a person. */
  term_ends_at: string | null
  is_term_end_told: Flag
}

export interface PairMemberTable {
  pair_id: number
  user_id: number
  ended_at: string | null
  /** The person as the pairing ended; none while it lasts. */
  nickname: string | null
  avatar: string | null
  gender: number | null
}

export interface VaultTable {
  id: Id
  user_id: number
  name: string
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
  /** The value of a `FlowType`. People enter, change and delete only expenses and incomes. */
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
  /** Where it was entered, when the phone told. */
  lat: number | null
  lng: number | null
  /** The savings plan of a saving record. */
  plan_name: Generated<string>
  /** 1 when a scheduled rule booked it. */
  regular: Flag
}

/** A rule that books a bill again and again. The columns that it shares with `bill` mean the same. */
export interface RegularRuleTable {
  id: Id
  pair_id: number | null
  author_id: number
  owner_id: number | null
  flow_type: string
  amount: number
  category_id: number
  category_name: string
  category_icon: string
  remark: string
  asset_id: number | null
  asset_name: string
  /** The value of a `BillTimerMethodType`. */
  method: string
  period: string
  start_day: string
  /** The last day; none for a rule without end. */
  end_day: string | null
  /** The first day that hasn't been looked at. No day is booked twice, also when its bill was deleted. */
  next_day: string
}

/** What a pair wants to earn, spend at most and save in a month of its book. */
export interface MonthTargetTable {
  pair_id: number
  year: number
  month: number
  income: Generated<number>
  expense: Generated<number>
  store: Generated<number>
}

export interface CommentTable {
  id: Id
  bill_id: number
  author_id: number
  text: string
  at: string
}

/** One emoji under a bill, with everybody who chose it in `reaction_user`. */
export interface ReactionTable {
  id: Id
  bill_id: number
  emoji: string
  at: string
}

export interface ReactionUserTable {
  reaction_id: number
  user_id: number
}

/** What the partner did with a bill, kept for somebody who may not have looked. */
export interface NoticeTable {
  id: Id
  user_id: number
  bill_id: number
  /** It may be gone by now. */
  reaction_id: number | null
  content: string
  at: string
  is_read: Flag
}

export interface LiveMessageTable {
  id: Id
  user_id: number
  text: string
  at: number
}

/** What phones tell of the app: events, errors, logs. */
export interface PhoneReportTable {
  /** Made by the phone: a report that comes twice counts once. */
  id: string
  kind: string
  user_id: number | null
  device_id: string
  content: string
  /** ms since the epoch, when it came */
  at: number
}

/** Somebody's phone is asked for its logs until they have come. */
export interface LogRequestTable {
  id: Id
  user_id: number
  reason: string
  answered_at: number | null
  noticed_at: number | null
}

/** Which variant of an experiment a user got, for good. */
export interface ExperimentVariantTable {
  experiment: string
  user_id: number
  variant: string
}

export interface Schema {
  user: UserTable
  identity: IdentityTable
  session: SessionTable
  waiting_session: WaitingSessionTable
  known_device: KnownDeviceTable
  sms_code: SmsCodeTable
  attempt: AttemptTable
  pair: PairTable
  pair_member: PairMemberTable
  vault: VaultTable
  category: CategoryTable
  bill: BillTable
  regular_rule: RegularRuleTable
  month_target: MonthTargetTable
  comment: CommentTable
  reaction: ReactionTable
  reaction_user: ReactionUserTable
  notice: NoticeTable
  live_message: LiveMessageTable
  phone_report: PhoneReportTable
  log_request: LogRequestTable
  experiment_variant: ExperimentVariantTable
}

export type User = Selectable<UserTable>
export type Pair = Selectable<PairTable>
export type Bill = Selectable<BillTable>
export type RegularRule = Selectable<RegularRuleTable>
export type NewBill = Insertable<BillTable>
export type Category = Selectable<CategoryTable>
