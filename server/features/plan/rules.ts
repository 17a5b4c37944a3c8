import { z } from 'zod'
import { isPlanTooLong, type PlanTerms, planPeriodOn } from '../../../shared/planPeriods'
import { SaveType, saveTypeFromName } from '../../../shared/records/plan'
import { longestAddress } from '../../core/addresses'
import { dayQuery, isMoment } from '../../core/dateQueries'
import { largestAmount } from '../../core/largestAmount'
import type { Plan } from '../../core/schema'
import { withoutUnseen } from '../account/rules'
import { isThing } from '../wish/things'

const noName = '好的计划得配上一个好的名称'
const noWay = '请选择你想怎么存钱吧～'
const wrongAmount = '存钱金额不正确'
const waysOffered: string[] = SaveType.members
  .filter((method) => method !== SaveType.unknown)
  .map(({ name }) => name)

export const amountSaved = z.int(wrongAmount).min(1, '存钱金额必须大于 0 哦~').max(largestAmount, '金额过大')

export const coverAddress = z.string().max(longestAddress, '封面地址过长').default('')

export const planBody = z
  .object({
    name: z
      .string(noName)
      .max(50, '文字过长')
      .overwrite(withoutUnseen)
      .refine((name) => name.trim() !== '', noName),
    cover: coverAddress,
    method: z.string(noWay).refine((name) => waysOffered.includes(name), noWay),
    target: amountSaved,
    unit: z.int(wrongAmount).min(0, wrongAmount).max(largestAmount, '金额过大').default(0),
    // Only from a real day can anybody count on.
    start_time: dayQuery.refine(isMoment, { error: '开始日期不正确', abort: true }),
    end_time: dayQuery,
    /** What isn't sent stays as it is. */
    item: z
      .string()
      .refine((name) => name === '' || isThing(name), '没有找到这样东西')
      .nullish(),
    wish_id: z.int().nullish(),
  })
  .superRefine((plan, context) => {
    const message = faultOf({ ...plan, method: saveTypeFromName(plan.method) })
    if (message) context.addIssue({ code: 'custom', message })
  })

function faultOf(plan: PlanTerms): string | null {
  const { method, start_time, end_time } = plan
  if (end_time < start_time) return '结束日期不能早于开始日期'
  if (isPlanTooLong(start_time, end_time)) return '存钱计划最长 50 年哦~'
  const asksTooLittle = method !== SaveType.daily_free && planPeriodOn(plan, start_time)?.amount === 0
  return asksTooLittle ? '金额太小啦，每人每期至少要存 1 分钱' : null
}

export const termsOf = ({ method, start_day, end_day, target }: Plan): PlanTerms => ({
  method: saveTypeFromName(method),
  start_time: start_day,
  end_time: end_day,
  target,
})
