import { enumeration, type MemberOf } from '../enumeration'
import {
  type Field,
  lenient,
  listOf,
  objectOf,
  optionalListOf,
  optionalObjectOf,
  record,
  strict,
  type ValueOf,
} from '../record'

// Amounts are cents, days are texts like 2026-12-30.

/** How two people save by a plan. The server knows a way by its member's name. */
export const SaveType = enumeration('SaveType', {
  daily: { label: '每天定期存', periodsPerYear: 365, unitLabel: '天' },
  weekly: { label: '每周定期存', periodsPerYear: 52, unitLabel: '周' },
  monthly: { label: '每月定期存', periodsPerYear: 12, unitLabel: '月' },
  increment_weekly: { label: '52周存钱', periodsPerYear: 52, unitLabel: '周' },
  increment_daily: { label: '365天存钱', periodsPerYear: 365, unitLabel: '天' },
  increment_monthly: { label: '12月存钱', periodsPerYear: 12, unitLabel: '月' },
  daily_free: { label: '自由存钱', periodsPerYear: 365, unitLabel: '天' },
  unknown: { label: '', periodsPerYear: 12, unitLabel: '月' },
})
export type SaveType = MemberOf<typeof SaveType>

export function saveTypeFromName(name: string): SaveType {
  return SaveType.members.find((type) => type.name === name) ?? SaveType.unknown
}

/** Equal amounts, period by period. */
export const fixedSaveTypes: readonly SaveType[] = [SaveType.daily, SaveType.weekly, SaveType.monthly]

/** The first amount more with each period. */
export const increasingSaveTypes: readonly SaveType[] = [
  SaveType.increment_daily,
  SaveType.increment_weekly,
  SaveType.increment_monthly,
]

/** On two lines. */
export function saveTypeShortLabel(type: SaveType): string {
  if (type === SaveType.daily_free) return type.label
  if (fixedSaveTypes.includes(type)) return `${type.label.slice(0, 2)}\n${type.label.slice(2)}`
  return `${type.periodsPerYear}${type.unitLabel}\n存钱`
}

/** The same ways where a plan is put together; `value` is the name of the `SaveType`. */
export const PlanWay = enumeration('PlanWay', {
  day: { label: '每天存', value: 'daily', shortLabel: '每天' },
  week: { label: '每周存', value: 'weekly', shortLabel: '每周' },
  month: { label: '每月存', value: 'monthly', shortLabel: '每月' },
  free: { label: '随时存', value: 'daily_free', shortLabel: '随时' },
  increment_weekly: { label: '52周存', value: 'increment_weekly', shortLabel: '52周存钱' },
  increment_daily: { label: '365天存', value: 'increment_daily', shortLabel: '365天存钱' },
  increment_monthly: { label: '12月存', value: 'increment_monthly', shortLabel: '12月存钱' },
})
export type PlanWay = MemberOf<typeof PlanWay>

/** Whether the partner has agreed to a plan. */
export const SavePlanConfirmStatus = enumeration('SavePlanConfirmStatus', {
  unConfirmed: { number: 1, label: '待确认', message: '' },
  confirmed: { number: 2, label: '已确认', message: '' },
})
export type SavePlanConfirmStatus = MemberOf<typeof SavePlanConfirmStatus>

/** Whatever doesn't say that it waits is confirmed. */
export function savePlanConfirmStatusFromCode(code: number): SavePlanConfirmStatus {
  const { unConfirmed, confirmed } = SavePlanConfirmStatus
  return code === unConfirmed.number ? unConfirmed : confirmed
}

/** What has just become of a plan. */
export const SaveAnimationType = enumeration('SaveAnimationType', {
  create: { number: 0, label: '创建', message: '恭喜创建成功！' },
  completed: { number: 1, label: '完成', message: '恭喜成功完成计划！' },
  update: { number: 2, label: '修改', message: '恭喜修改成功！' },
  confirm: { number: 3, label: '确认', message: '等待确认' },
})
export type SaveAnimationType = MemberOf<typeof SaveAnimationType>

/** The two lists of the savings tab. */
export const WishPlanType = enumeration('WishPlanType', {
  cashbox: { label: '我们的小金库' },
  history: { label: '历史计划' },
})
export type WishPlanType = MemberOf<typeof WishPlanType>

/**
 * How a wish becomes a plan, step by step. `completed` is that its book is written: the partner still has to sign it, and
 * later both can look at it. Times are ms.
 */
export const WishPageType = enumeration('WishPageType', {
  basic: { hasBook: false, entranceIndex: 6, extraDelay: 1000, leavingTime: 600 },
  planWay: { hasBook: false, entranceIndex: 4, extraDelay: 1000, leavingTime: 800 },
  proposal: { hasBook: true, entranceIndex: 4, extraDelay: 0, leavingTime: 800 },
  completed: { hasBook: true, entranceIndex: 5, extraDelay: 0, leavingTime: 800 },
})
export type WishPageType = MemberOf<typeof WishPageType>

/** From the card of a wish, or from a plan. */
export const WishEnterWay = enumeration('WishEnterWay', { wishCreate: {}, createDirect: {} })
export type WishEnterWay = MemberOf<typeof WishEnterWay>

/** What people save for, as a picture for each of the two. */
export const WishItemModel = record(
  {
    name: strict.text,
    url: strict.text,
    self_url: strict.text,
    other_url: strict.text,
    /** The measure word that it is counted with. */
    quantifier: strict.text,
  },
  { written: ['url', 'name', 'self_url', 'other_url', 'quantifier'] },
)
export type WishItemModel = ValueOf<typeof WishItemModel>

const saveType: Field<SaveType> = {
  read: (json, key) => saveTypeFromName(strict.text.read(json, key)),
  write: ({ name }) => name,
}

/** One savings plan, seen by the signed-in user. */
export const SavingsPlanModel = record(
  {
    id: strict.int,
    name: strict.text,
    cover: strict.text,
    /** What both have saved. */
    current: strict.int,
    target: strict.int,
    /** Negative once it is overdue. */
    left_days: strict.int,
    complete_time: strict.text,
    completed: strict.flag,
    start_time: strict.text,
    /** Its last day. */
    end_time: strict.text,
    /** The periods that the user has saved. */
    terms: strict.int,
    dot: strict.flag,
    self_current: strict.int,
    other_current: strict.int,
    /** Whether the user has saved the present period. */
    stored: strict.flag,
    wish_item: objectOf(WishItemModel),
    /** Who has made it, or changed it last: the other one confirms. */
    user_id: strict.int,
    confirm_status: strict.int,
    /** Named when it is confirmed: it may have changed since it was shown. */
    revision: lenient.int,
    method: saveType,
    wish_id: lenient.int,
    /** Of one period: of both together, or what each of them begins with where the amounts increase. */
    unit: lenient.int,
    confirm_status_content: lenient.text,
  },
  {
    written: [
      'id',
      'name',
      'cover',
      'current',
      'target',
      'left_days',
      'complete_time',
      'completed',
      'start_time',
      'end_time',
      'terms',
      'dot',
      'wish_item',
      'self_current',
      'other_current',
      'user_id',
      'confirm_status',
      'method',
      'wish_id',
      'unit',
      'confirm_status_content',
      'revision',
    ],
  },
)
export type SavingsPlanModel = ValueOf<typeof SavingsPlanModel>

export const planConfirmStatus = ({ confirm_status }: Pick<SavingsPlanModel, 'confirm_status'>) =>
  savePlanConfirmStatusFromCode(confirm_status)

// Known only to the phone that draws the periods.
const done: Field<boolean> = { read: () => false, write: () => undefined }
const picture: Field<string> = { read: () => '', write: () => undefined }

/** What was put aside, or one person's side of a period. */
export const PlanDepositModel = record({
  id: strict.optionalInt,
  amount: strict.optionalInt,
  /** The day of its period. */
  date: lenient.optionalText,
  /** Who saved it. */
  from: strict.optionalInt,
  created_at: lenient.optionalText,
  done,
  /** The address of its coin. */
  picture,
})
export type PlanDepositModel = ValueOf<typeof PlanDepositModel>

/** A plan with what the user and the partner have put aside. */
export const SavingsPlanDetail = record({
  plan: optionalObjectOf(SavingsPlanModel),
  self: listOf(PlanDepositModel),
  other: listOf(PlanDepositModel),
})
export type SavingsPlanDetail = ValueOf<typeof SavingsPlanDetail>

/** What the plans ask of a month. Nobody reads it yet, but a reply in another form is refused. */
export const SavingsPlanListModel = record(
  {},
  {
    checked: {
      store_target: strict.int,
      total_store: strict.int,
      plans: optionalListOf(SavingsPlanModel),
    },
  },
)
export type SavingsPlanListModel = ValueOf<typeof SavingsPlanListModel>

export const SavingsPlanGroupsModel = record({
  finished: optionalListOf(SavingsPlanModel),
  in_progress: optionalListOf(SavingsPlanModel),
  in_confirm: optionalListOf(SavingsPlanModel),
})
export type SavingsPlanGroupsModel = ValueOf<typeof SavingsPlanGroupsModel>

/** Comes as "end_time", and is written as "endTime". */
const endTime: Field<string> = {
  read: (json, key) => strict.text.read(json, 'end_time') || strict.text.read(json, key),
  write: strict.text.write,
}

export const WishSummaryModel = record({
  id: strict.int,
  cover: strict.text,
  title: strict.text,
  target: strict.int,
  endTime,
})
export type WishSummaryModel = ValueOf<typeof WishSummaryModel>

/** One page of what people save for. */
export const WishItemPageModel = record({
  from: strict.int,
  to: strict.int,
  list: optionalListOf(WishItemModel),
  free: strict.flag,
})
export type WishItemPageModel = ValueOf<typeof WishItemPageModel>

export const PlanCoverModel = record({ url: strict.optionalText }, { checked: { name: strict.optionalText } })
export type PlanCoverModel = ValueOf<typeof PlanCoverModel>
