import { addDays, addMonths, formatDate, parseLocalDateTime } from '../../../shared/dates'
import { isJsonObject, type JsonObject, jsonMapOf, readJsonString } from '../../../shared/json'
import { countPlanPeriods } from '../../../shared/planPeriods'
import { type Field, lenient, objectOf, record, strict, type ValueOf } from '../../../shared/record'
import {
  increasingSaveTypes,
  PlanWay,
  type SavingsPlanModel,
  saveTypeFromName,
  WishItemModel,
} from '../../../shared/records/plan'
import { defaultPlanCover } from './defaultPlanCover'

export const longestPlanName = 8

function orElse<Value>(field: Field<Value>, missing: () => Value): Field<Value> {
  return {
    read: (json, key) => ((json[key] ?? null) === null ? missing() : field.read(json, key)),
    write: field.write,
  }
}

const endTime: Field<string> = { read: deriveWishEndTime, write: strict.text.write }

const formFields = record({
  /** The wish's id. */
  id: strict.int,
  /** Of the wish, and of its plan. */
  title: strict.text,
  remark: strict.optionalText,
  /** None while there is no plan for the wish. */
  plan_id: strict.optionalInt,
  /** The wish has come true. */
  completed: lenient.flag,
  /** Who has made the wish, or the plan. */
  user_id: strict.int,
  priority: orElse(strict.int, () => 99),
  /** cents */
  target: strict.int,
  cover: orElse(strict.text, defaultPlanCover),
  /** Offered by the app, with its way and its amounts. */
  system: strict.flag,
  color: orElse(strict.text, () => '000000'),
  desc: strict.text,
  /** The value of a `PlanWay`. */
  method: strict.text,
  start_time: strict.optionalText,
  end_time: endTime,
  /** cents of a period, of both together */
  unit: orElse(strict.int, () => 1),
  wish_item: objectOf(WishItemModel),
  confirm_status: strict.int,
  /** See `SavingsPlanModel`. */
  revision: lenient.int,
})

/** A wish as the server sends it, and what the pages of a plan fill in. */
export interface SavingsPlanForm extends ValueOf<typeof formFields> {
  /** ms in which its bubble floats up and down */
  floatDuration: number
  /** It has just been added to the wishes, or has just gone. */
  isAppearing: boolean
  isLeaving: boolean
  /** All of it is saved: its book can only be looked at. */
  planCompleted: boolean
}

const calm = { floatDuration: 200, isAppearing: false, isLeaving: false }

const isForm = (extra: unknown): extra is SavingsPlanForm => isJsonObject(extra) && 'floatDuration' in extra

export const SavingsPlanForm = {
  fromJson(json: JsonObject): SavingsPlanForm {
    const floatDuration = 1500 + Math.floor(Math.random() * 1000)
    return { ...formFields.fromJson(json), ...calm, floatDuration, planCompleted: false }
  },

  copy: (form: SavingsPlanForm): SavingsPlanForm => ({ ...form, ...calm }),

  /** What a page is opened with; an empty one when that is no wish. */
  fromExtra(extra: unknown): SavingsPlanForm {
    return SavingsPlanForm.copy(isForm(extra) ? extra : SavingsPlanForm.fromJson({}))
  },

  fromPlan(plan: SavingsPlanModel): SavingsPlanForm {
    const tomorrow = addDays(formatDate(new Date()), 1)
    const dayOf = (text: string) => {
      const date = parseLocalDateTime(text)
      return date ? formatDate(date) : tomorrow
    }
    const { wish_id, name, id, user_id, target, cover, method, unit, wish_item, revision } = plan
    return {
      ...formFields.fromJson({}),
      ...calm,
      id: wish_id,
      title: name,
      plan_id: id,
      user_id,
      target,
      cover,
      unit,
      wish_item,
      revision,
      priority: 1,
      color: '',
      desc: `开启${name}的美妙之旅~`,
      method: method.name,
      start_time: dayOf(plan.start_time),
      end_time: dayOf(plan.end_time),
      planCompleted: plan.completed,
    }
  },
}

/** All that the two wish for. */
export const WishList = {
  fromJson: ({ list }: JsonObject): SavingsPlanForm[] =>
    Array.isArray(list) ? list.map((wish) => SavingsPlanForm.fromJson(jsonMapOf(wish))) : [],
}

/** A wish that the app offers ends when its amounts have made up the target, if it doesn't say when. */
export function deriveWishEndTime(json: JsonObject): string {
  const given = strict.text.read(json, 'end_time')
  if (given || !strict.flag.read(json, 'system')) return given
  const [unit, target] = [strict.int.read(json, 'unit'), strict.int.read(json, 'target')]
  if (unit === 0 || target === 0) return given
  const periods = Math.ceil(target / unit)
  const today = formatDate(new Date())
  const { day, week, month } = PlanWay
  switch (readJsonString(json, 'method')) {
    case day.value:
      return addDays(today, periods - 1)
    case week.value:
      return addDays(today, 7 * periods - 1)
    case month.value:
      return addMonths(today, periods)
    default:
      return given
  }
}

/** Day by day when the form names no way. */
export function planWayOf({ method }: SavingsPlanForm): PlanWay {
  return PlanWay.members.find(({ value }) => value === method) ?? PlanWay.day
}

/** The amounts grow with each period. */
export function isIncrementPlan(form: SavingsPlanForm): boolean {
  return increasingSaveTypes.includes(saveTypeFromName(planWayOf(form).value))
}

export const savingItemPictureUrl = ({ wish_item }: SavingsPlanForm) => wish_item.url

/** Where the amounts increase, the whole plan counts as one. */
export function planPeriodCount(form: SavingsPlanForm): number {
  if (isIncrementPlan(form)) return 1
  const method = saveTypeFromName(planWayOf(form).value)
  const dayOf = (text: string | null) =>
    formatDate(parseLocalDateTime(text?.replaceAll('.', '-') ?? '') ?? new Date())
  return countPlanPeriods({ method, start_time: dayOf(form.start_time), end_time: dayOf(form.end_time) })
}

/** cents */
export function amountPerPeriod(form: SavingsPlanForm): number {
  const count = planPeriodCount(form)
  return count === 0 ? 0 : Math.trunc(form.target / count)
}

/** What the server gets to know of a plan for a wish. Of several periods the last one takes what is left. */
export function wishPlanBody(form: SavingsPlanForm): JsonObject {
  const { id, title, cover, target, unit, start_time, end_time, method, wish_item } = form
  return {
    wish_id: id,
    name: title,
    cover,
    target,
    unit,
    end_time: end_time.replaceAll('.', '-'),
    start_time: (start_time ?? formatDate(new Date())).replaceAll('.', '-'),
    method: method || planWayOf(form).value,
    item: wish_item.name || null,
    ret: unit === 0 ? 0 : target - unit * (planPeriodCount(form) - 1),
  }
}
