import type { Generated, Insertable, Selectable } from 'kysely'
import type { SubmitType } from '../../shared/records/feedback'
import type { NotificationType } from '../../shared/records/notice'
import type { NotifyKind } from '../../shared/records/notifySettings'

type Id = Generated<number>
/** 0 or 1; SQLite has no truth values. */
type Flag = Generated<number>

interface UserTable {
  id: Id
  nickname: string
  avatar: Generated<string>
  gender: Generated<number>
  birthday: Generated<string>
  /** None for the mascot and for a closed account: nobody matches with them. */
  match_code: string | null
  /** Of the app that asked for the profile last. */
  app_version: Generated<string>
  /** 1 once the person has told a goal or sent a profile. */
  is_registered: Flag
  registered_at: string
  /** The way in which the person signed in last. */
  login_kind: Generated<IdentityTable['kind']>
  /** Which of the two home pages the person sees. */
  new_home_page: Flag
  /** Whether the app offers to read bills from screenshots. */
  show_ocr: Flag
  /** In the chat; none until the app has asked for an account there. */
  im_name: Generated<string | null>
  /** ms since the epoch: watched for a reward */
  last_video_at: Generated<number>
  /** By so many minutes the phone's clock is ahead of the server's, as one in another time zone is. */
  clock_ahead: Generated<number>
}

/** See `giveAccountsBack`. */
interface EndedMatchTable {
  pair_id: number
}

/** A book into which very many bills still follow their people; see `bringRest`. */
interface BookInArrivalTable {
  pair_id: number
}

/** Somebody whose account is closed, until everything that belongs to it alone is gone. */
interface ClosedAccountTable {
  user_id: number
  /** How often somebody has closed an account who may have been the last to see what is left. */
  looks: Generated<number>
}

/** A way to sign in. A phone number may lead to several accounts, an account of another app to one. */
export interface IdentityTable {
  user_id: number
  kind: 'phone' | 'wechat' | 'qq' | 'apple'
  subject: string
}

/** A sign-in. Only the hash of its token is kept. */
interface SessionTable {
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
interface KnownDeviceTable {
  user_id: number
  device_id: string
}

export interface SmsCodeTable {
  id: Id
  purpose: 'login' | 'bind'
  phone: string
  /** The phone that asked; the code counts on no other. */
  device_id: Generated<string>
  code_hash: string
  /** ms since the epoch */
  expires_at: number
  tries_left: number
  /** The call that it was good for: it may come again, because its answer got lost. */
  used_by: Generated<string | null>
}

/** What is allowed only so often: codes for a sign-in, wrong match codes of a user. */
interface AttemptTable {
  kind: string
  subject: string
  /** ms since the epoch */
  at: number
  size: Generated<number>
}

interface PairTable {
  id: Id
  started_at: string
  start_day: Generated<number>
  currency_code: Generated<string>
  /** The mascot is a partner for some days; none when the partner is a person. */
  term_ends_at: string | null
  is_term_end_told: Flag
}

interface PairMemberTable {
  pair_id: number
  user_id: number
  ended_at: string | null
  /** The person as the pairing ended; none while it lasts. */
  nickname: string | null
  avatar: string | null
  gender: number | null
}

/** A pocket of real money in Alipay. What lies in it is the sum of its records. */
interface VaultTable {
  /** That of the operation which opened it. */
  id: number
  user_id: number
  name: string
  cover: Generated<string>
  /** ms since the epoch */
  touched_at: Generated<number>
}

/** Saves by itself. */
interface VaultPlanTable {
  /** That of the operation which began it. */
  id: number
  vault_id: number
  name: string
  /** cents of one saving */
  amount: number
  /** The value of a `VaultPlayWay`. */
  way: string
  /** How many savings it runs for; -1 for ever. */
  times: number
  start_day: string
  /** Until the day before everything has been tried. */
  next_day: string
  ended_at: Generated<string | null>
  /** How many savings Alipay had no money for, since the vault has got some the last time. */
  missed: Generated<number>
  /** The day of the first of them. */
  missed_since: Generated<string | null>
  /** Whether its owner has answered the card that tells of its end. */
  is_announced: Flag
}

export interface VaultRecordTable {
  id: Id
  vault_id: number
  /** Of the plan that has saved it. */
  plan_id: number | null
  /** cents; with a minus what was taken out */
  amount: number
  title: string
  /** A day, with the time of day when a person did it. */
  at: string
}

/** What somebody was sent to Alipay for. It takes effect there, once. */
interface VaultOperationTable {
  id: Id
  user_id: number
  /** None for a vault that is to be opened: it will have the id of the operation. */
  vault_id: number | null
  kind: 'open' | 'close' | 'store' | 'withdraw' | 'plan' | 'details'
  /** Its values as JSON. */
  content: Generated<string>
  /** As the app reads it: 1 waiting, 2 refused, 3 done. */
  status: Generated<number>
  /** Why it was refused. */
  problem: Generated<string>
  at: string
}

/** Somebody without money in Alipay. */
interface EmptyWalletTable {
  user_id: number
}

/** Of one book. Those without pair and user are what new people begin with. */
interface CategoryTable {
  id: Id
  pair_id: number | null
  /** Of somebody without a partner. */
  user_id: number | null
  flow_type: string
  name: string
  /** The file of its picture below /icons/. */
  picture: string
  sort: number
  /** 0 for one that is kept but not offered for bills. */
  active: Flag
  /** 1 when a person has made it. */
  custom: Flag
  /** Of somebody's own one: what stands for it in the book of the pair. */
  shared_id: Generated<number | null>
  /** That of which it is a copy in another book, whatever either is called now. */
  first_id: Generated<number | null>
}

/** Screenshots that somebody wants to have read. A person has one such job at a time. */
interface ScreenshotJobTable {
  id: Id
  user_id: number
  /** On which it was asked for, and the time that the phone showed then. */
  day: string
  /** Addresses, as JSON. */
  pictures: string
  state: Generated<'pending' | 'success' | 'fail'>
  /** What was read, as JSON. */
  bills: Generated<string>
  /** What makes no bill, as the person reads it: JSON too. */
  left_out: Generated<string>
}

/** An account that somebody keeps money in. It belongs to that person, whatever book its bills are in. */
interface AssetTable {
  id: Id
  user_id: number
  name: string
  /** Of its kind. */
  icon: string
  type_name: string
  /** cents; what lies in it now follows from its entries. */
  opening_balance: number
  sort: number
}

export interface BillTable {
  id: Id
  /** None until its author has a partner, and for ever of what only belongs to an account. */
  pair_id: number | null
  author_id: number
  /** Who entered or changed it last. */
  acted_by: number
  /** None for a shared bill. */
  owner_id: number | null
  /** The value of a `FlowType`. People enter, change and delete only expenses and incomes. */
  flow_type: string
  /** cents; with a sign where only an account is moved */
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
  /** The server's own: tells the day of a rule or the message that booked it, and neither books twice. */
  request_id: string
  /** Where it was entered, when the phone told. */
  lat: number | null
  lng: number | null
  /** The savings plan of a saving record. */
  plan_name: Generated<string>
  /** 1 when a scheduled rule booked it. */
  regular: Flag
  /** What lay in the account before an adjustment. */
  balance_before: Generated<number | null>
  /** The same for all entries of one transfer: the first one's id. */
  transfer_id: Generated<number | null>
  /** 1 when it came with many others, as from a file or an earlier book: nobody has entered it by hand. */
  in_bulk: Flag
  /** The bill of an earlier book that it was first copied from. */
  copy_of: Generated<number | null>
  /** Who has really entered a copied bill, where that is neither of the two: its author is the present partner then. */
  entered_by: Generated<number | null>
  /** Who had entered it alone, before there was a partner. */
  brought_by: Generated<number | null>
}

/** What came along with one of the two into this book, and leaves it with them. None for what both have made there. */
interface Brought {
  brought_by: Generated<number | null>
}

/** A rule that books a bill again and again. The columns that it shares with `bill` mean the same. */
export interface RegularRuleTable extends Brought {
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

/** A savings plan of two people. */
export interface PlanTable extends Brought {
  id: Id
  pair_id: number
  /** Who has made it, or changed it last: the other one confirms. */
  initiator_id: number
  name: string
  cover: string
  /** The name of a `SaveType`. */
  method: string
  /** cents, of both together */
  target: number
  /** cents of one period, as the app shows them; a free plan wants so much a day */
  unit: number
  start_day: string
  /** The last day. */
  end_day: string
  is_confirmed: Flag
  /** How often it was changed: whoever confirms it names what they have seen. */
  revision: Generated<number>
  completed_at: Generated<string | null>
  /** The name of the thing that its periods are drawn as. */
  item: Generated<string>
  /** What it is made for. A wish has one plan at most. */
  wish_id: Generated<number | null>
}

/** What two people want. Once there is a plan for it, the plan's values count. */
export interface WishTable extends Brought {
  id: Id
  /** None for those that every new pairing begins with. */
  pair_id: number | null
  is_stock: Flag
  priority: Generated<number>
  title: string
  remark: string | null
  cover: string
  /** cents */
  target: number
  /** Empty as long as it may come true at any time. */
  end_day: Generated<string>
  /** Of a stock wish: cents of one period of both together, the name of a `SaveType`, and that of a thing. */
  unit: Generated<number>
  method: Generated<string>
  item: Generated<string>
  /** Only without a plan. */
  completed_at: Generated<string | null>
}

/** Which period of a plan a saving record stands for. There is one for each of the two. */
interface DepositTable {
  bill_id: number
  plan_id: number
  /** Whose side it is, whoever has saved it. */
  owner_id: number
  /** The first day of the period; the bill's own day is never later than the day it was saved on. */
  day: string
  at: string
}

/**
 * What a pair wants to earn in a month of its book. What it wants to spend is in `month_budget`, what it wants to save
 * follows from its plans.
 */
interface MonthTargetTable {
  pair_id: number
  year: number
  month: number
  income: number
}

/** What a month of the book may cost. */
interface MonthBudgetTable {
  id: Id
  pair_id: number
  /** Whose bills count; none for the shared ones. */
  owner_id: number | null
  year: number
  month: number
  /** cents; 0 while only categories have budgets */
  total: Generated<number>
}

interface CategoryBudgetTable {
  budget_id: number
  category_id: number
  target: number
  position: number
}

/** What a month's bills say about the two. One of them had it made. */
interface MonthlyReportTable {
  id: Id
  pair_id: number
  owner_id: number
  year: number
  month: number
  /** JSON; empty while none was ever ready. */
  content: Generated<string>
  /** 1 when it was made anew the last time. */
  is_update: Flag
  /** 1 when nothing came of that; an older content stays. */
  has_failed: Flag
  /** ms since the epoch; it takes a while. */
  ready_at: number
}

interface CommentTable {
  id: Id
  bill_id: number
  author_id: number
  text: string
  at: string
}

/** One emoji under a bill, with everybody who chose it in `reaction_user`. */
interface ReactionTable {
  id: Id
  bill_id: number
  emoji: string
  at: string
}

interface ReactionUserTable {
  reaction_id: number
  user_id: number
}

/** What somebody may not have seen yet: of the partner, of the app, of a campaign. */
export interface NoticeTable {
  id: Id
  user_id: number
  kind: Generated<NotificationType['name']>
  /** The bill it is about. */
  bill_id: Generated<number | null>
  /** What was said about it. Either may be gone by now. */
  comment_id: Generated<number | null>
  reaction_id: Generated<number | null>
  title: Generated<string>
  content: Generated<string>
  image: Generated<string>
  /** What it opens when it is about no bill: a location of the app, or a web address. */
  route: Generated<string>
  link: Generated<string>
  at: string
  is_read: Flag
}

/** What somebody wants to be told by the phone. Every account has a row, the mascot none. */
export interface NotifySettingsTable extends Record<NotifyKind, Flag> {
  user_id: number
  /** Without it nothing is told, whatever else is on. */
  enable: Flag
  /** The daily reminder to keep the book. */
  remind: Flag
  /** Whom it reminds; none for both partners. It may still name a former one. */
  remind_user_id: number | null
  /** HH:mm */
  remind_at: Generated<string>
  /** Empty for the usual words. */
  remind_text: Generated<string>
  /** yyyy-MM-dd HH:mm, when it was set: a time before that begins the next day. */
  reminded_until: Generated<string>
}

/** What a phone shows also while the app is closed. It waits until the phone has it, a day at most. */
interface PushTable {
  id: Id
  user_id: number
  /** As `push` takes it. */
  kind: string
  /** JSON: what is shown, and what a tap opens */
  content: string
  /** What it tells of: with that it goes. */
  bill_id: Generated<number | null>
  comment_id: Generated<number | null>
  message_id: Generated<number | null>
  /** ms since the epoch */
  at: number
}

/** The days on which somebody's daily reminder went out or somebody heard of open tasks, and the birthdays that were told. */
export interface RemindedDayTable {
  user_id: number
  /** "partner" is the daily reminder too, as it reaches the partner of whoever has set it. */
  kind: 'daily' | 'partner' | 'birthday' | 'assistant'
  day: string
}

/** What somebody has earned, or spent with a minus. What is left is their sum, and never below 0. */
export interface RewardTable {
  id: Id
  user_id: number
  kind: 'cash' | 'coins' | 'points'
  /** cents, hundredths of a coin, points */
  amount: number
  title: string
  at: string
}

/** A period in which people watch videos for a share of its cash. */
interface CashPoolTable {
  id: Id
  /** ms since the epoch */
  starts_at: number
  ends_at: number
  /** cents, as all sums here */
  total: number
  /** How many got a share, once it is divided. They may have closed their accounts since. */
  people: number | null
  most_cash: number | null
}

/** Somebody who has done a task in it. */
interface CashPoolMemberTable {
  pool_id: number
  user_id: number
  tasks: number
  /** On the day of the last one. */
  tasks_today: Generated<number>
  /** ms since the epoch: of people with as many tasks the first one comes first. */
  last_task_at: number
  /** Once it is divided. */
  share: number | null
  /** The person has been told of the share. */
  is_announced: Flag
}

/** Watched for a reward task; each pays once. */
interface TaskVideoTable {
  id: Id
  user_id: number
  task_id: number
  day: string
  is_paid: Flag
}

/** What somebody has done on a day that the assistant may ask for. */
interface DailyTaskTable {
  user_id: number
  day: string
  task: string
  is_paid: Flag
}

/** A year of keeping the book every day. */
interface HabitChallengeTable {
  id: Id
  user_id: number
  start_day: string
  /** The last day on which its owner was reminded. */
  reminded_on: Generated<string>
}

/** What somebody has done for the challenge. Bills count also before it begins: they may make its first day. */
interface ChallengeDayTable {
  user_id: number
  day: string
  has_check_in: Flag
  has_bill: Flag
  is_made_up: Flag
  is_received: Flag
  /** Watched to make up for it. */
  videos: Generated<number>
}

/** What two people look after. It belongs to their pairing. */
interface ButlerTable {
  pair_id: number
  /** ms since the epoch; from then on somebody may knock. */
  hatches_at: number
  is_hatched: Flag
  name: Generated<string>
  avatar: Generated<string>
  character_id: number
  /** How the two describe the personality that is their own. */
  own_character: Generated<string>
  relationship_id: number
  /** In the chat, and at length. */
  is_answering: Flag
  is_chatty: Flag
  /** As it was at `meters_at`, in ms since the epoch. Both sink from the hatching on. */
  mood: number
  satiety: number
  meters_at: number
  /** What the phones know of a meter that is low. */
  has_mood_dot: Flag
  has_satiety_dot: Flag
}

/** What the butler calls somebody. */
interface ButlerNicknameTable {
  pair_id: number
  user_id: number
  nickname: string
}

/** What two people have done for their butler on a day. */
interface ButlerTaskTable {
  pair_id: number
  day: string
  task_id: number
  done: number
  is_paid: Flag
}

/** The account to which somebody's withdrawn cash goes, or went. */
/** To whose cash an account of the payment app is open in a month. It outlives the person's own account. */
interface PayeeTable {
  month: string
  account_hash: string
  user_id: number
}

interface PaymentBindingTable {
  id: Id
  user_id: number
  /** A phone number. */
  account: string
  bound_at: string
  released_at: Generated<string | null>
}

/** A call that has changed something. Comes it again, it changes nothing more. */
interface CarriedOutTable {
  user_id: number
  /** Method and path, such as "POST /api/flows". */
  call: string
  request_id: string
  /** Of what was asked for: the same id with other content corrects what it has made. */
  content_hash: string
  /** JSON: what the call has made, mostly an id. */
  made: string
}

/** Messages and their changes take their numbers from one series; this is the last one. */
interface ChatSeriesTable {
  last: number
}

/** Numbers between two others that the series has passed over. */
interface ChatGapTable {
  after: number
  up_to: number
}

/** A message in the group of a pairing. */
interface ChatMessageTable {
  id: number
  /** That of its last change; its id until then. */
  number: number
  pair_id: number
  /** None for the butler. */
  sender_id: number | null
  /** A text, or a card as JSON. */
  body: string
  attributes: Generated<string>
  /** ms since the epoch */
  at: number
}

/** What a card shows, in its order; it follows wherever that changes. */
interface ChatCardTable {
  message_id: number
  position: number
  kind: 'bill' | 'plan'
  subject_id: number
  /** JSON of what a deleted bill was. */
  last_seen: Generated<string | null>
}

/** Somebody has written to the butler, who answers in a moment. */
interface ChatAnswerTable {
  message_id: number
  /** A JSON list of the bills that the message has made. */
  bills: string
  /** The writer's, who may be in another time zone. */
  today: string
  /** ms since the epoch */
  due_at: number
  tries: Generated<number>
}

/** What the butler tells a pair only once. */
interface ChatOccasionTable {
  pair_id: number
  occasion: string
}

/** What the pair's apps are to post at its time. */
interface ScheduledMessageTable {
  id: Id
  pair_id: number
  /** A card, and JSON lists of the ids that it shows. */
  card: string
  bills: Generated<string>
  plans: Generated<string>
  /** ms since the epoch */
  valid_until: number
  offered_at: Generated<number>
  offered_to: Generated<number | null>
}

/** How far somebody has read a chat, and up to which message that person has cleared it. */
interface ChatReaderTable {
  pair_id: number
  user_id: number
  read_id: Generated<number>
  cleared_id: Generated<number>
}

interface LiveMessageTable {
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
interface LogRequestTable {
  id: Id
  user_id: number
  reason: string
  answered_at: number | null
  noticed_at: number | null
}

/** A fault or an idea that somebody has sent to the makers. */
export interface FeedbackTable {
  id: Id
  user_id: number
  kind: SubmitType['name']
  description: string
  category: string
  /** In the words of the form. */
  happened_at: string
  /** JSON: a list of url and type. */
  attachments: string
  app_version: string
  phone: string
  is_done: Flag
  created_at: string
}

export interface FeedbackReplyTable {
  id: Id
  feedback_id: number
  text: string
  /** Empty for none. */
  picture: Generated<string>
  is_read: Flag
  created_at: string
}

/** Which variant of an experiment a user got, for good. */
interface ExperimentVariantTable {
  experiment: string
  user_id: number
  variant: string
}

/** What somebody wants to reach with the assistant. */
interface GoalTable {
  user_id: number
  /** The value of an `AssistantGoalType`. */
  type: string
  /** A JSON object of what else was answered. */
  answers: string
}

/** How the wallet of one of the two was on a day. */
interface JournalEntryTable extends Brought {
  id: Generated<number>
  pair_id: number
  user_id: number
  day: string
  /** The keyword, and the one that the entry began with. */
  title: string
  default_title: string
  image: string
  status_id: number
  content: string
}

/** A bill that belongs to an entry. */
interface JournalBillTable {
  entry_id: number
  bill_id: number
}

/** What somebody has on a widget of the phone's home screen. */
interface WidgetTable {
  id: Id
  user_id: number
  /** In its name. */
  number: number
  /** Tells the type. */
  image: string
}

interface WidgetCategoryTable {
  widget_id: number
  place: number
  category_id: number
}

export interface Schema {
  carried_out: CarriedOutTable
  user: UserTable
  closed_account: ClosedAccountTable
  ended_match: EndedMatchTable
  book_in_arrival: BookInArrivalTable
  identity: IdentityTable
  session: SessionTable
  waiting_session: WaitingSessionTable
  known_device: KnownDeviceTable
  sms_code: SmsCodeTable
  attempt: AttemptTable
  pair: PairTable
  pair_member: PairMemberTable
  vault: VaultTable
  vault_plan: VaultPlanTable
  vault_record: VaultRecordTable
  vault_operation: VaultOperationTable
  empty_wallet: EmptyWalletTable
  category: CategoryTable
  screenshot_job: ScreenshotJobTable
  asset: AssetTable
  bill: BillTable
  regular_rule: RegularRuleTable
  wish: WishTable
  plan: PlanTable
  deposit: DepositTable
  month_target: MonthTargetTable
  month_budget: MonthBudgetTable
  category_budget: CategoryBudgetTable
  monthly_report: MonthlyReportTable
  comment: CommentTable
  reaction: ReactionTable
  reaction_user: ReactionUserTable
  notice: NoticeTable
  notify_settings: NotifySettingsTable
  push: PushTable
  reminded_day: RemindedDayTable
  reward: RewardTable
  cash_pool: CashPoolTable
  cash_pool_member: CashPoolMemberTable
  task_video: TaskVideoTable
  daily_task: DailyTaskTable
  habit_challenge: HabitChallengeTable
  challenge_day: ChallengeDayTable
  butler: ButlerTable
  butler_nickname: ButlerNicknameTable
  butler_task: ButlerTaskTable
  payment_binding: PaymentBindingTable
  payee: PayeeTable
  goal: GoalTable
  chat_series: ChatSeriesTable
  chat_gap: ChatGapTable
  chat_message: ChatMessageTable
  chat_card: ChatCardTable
  chat_answer: ChatAnswerTable
  chat_occasion: ChatOccasionTable
  scheduled_message: ScheduledMessageTable
  chat_reader: ChatReaderTable
  journal_entry: JournalEntryTable
  journal_bill: JournalBillTable
  widget: WidgetTable
  widget_category: WidgetCategoryTable
  live_message: LiveMessageTable
  phone_report: PhoneReportTable
  log_request: LogRequestTable
  feedback: FeedbackTable
  feedback_reply: FeedbackReplyTable
  experiment_variant: ExperimentVariantTable
}

export type User = Selectable<UserTable>
export type Pair = Selectable<PairTable>
export type ChatMessage = Selectable<ChatMessageTable>
export type ChatCard = Selectable<ChatCardTable>
export type Asset = Selectable<AssetTable>
export type Bill = Selectable<BillTable>
export type Notice = Selectable<NoticeTable>
export type RegularRule = Selectable<RegularRuleTable>
export type NewBill = Insertable<BillTable>
export type MonthlyReport = Selectable<MonthlyReportTable>
export type CashPool = Selectable<CashPoolTable>
export type ScreenshotJob = Selectable<ScreenshotJobTable>
export type Category = Selectable<CategoryTable>
export type Wish = Selectable<WishTable>
export type JournalEntry = Selectable<JournalEntryTable>
export type HabitChallenge = Selectable<HabitChallengeTable>
export type ChallengeDay = Selectable<ChallengeDayTable>
export type Butler = Selectable<ButlerTable>
export type Plan = Selectable<PlanTable>
export type Vault = Selectable<VaultTable>
export type VaultPlan = Selectable<VaultPlanTable>
export type VaultOperation = Selectable<VaultOperationTable>
export type ButlerTask = Selectable<ButlerTaskTable>
