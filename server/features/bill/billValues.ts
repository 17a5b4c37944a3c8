import { z } from 'zod'
import { longestAddress } from '../../core/addresses'
import { type Book, ownerIn } from '../../core/book'
import { largestAmount } from '../../core/largestAmount'

const text = (longest: number) => z.string().max(longest, '文字过长').nullish()
const cents = z.number('金额不正确').int('金额不正确')

/** What bills and scheduled rules have in common, as the app sends it. */
export const billValues = z.object({
  amount: cents.min(0, '金额必须大于等于 0 哦~').max(largestAmount, '金额过大'),
  amount_user: z.number('账单归属不正确').int('账单归属不正确').nullish(),
  amount_type: z.string('请选择类别').min(1, '请选择类别').max(50, '文字过长'),
  amount_type_id: z.number().int().nullish(),
  amount_type_icon: text(longestAddress),
  remark: text(200),
  flow_type: z.enum(['expense', 'income'], '账单类型不正确'),
  asset_name: text(50),
  asset_id: z.number().int().nullish(),
})

/** The same as it is stored, but for its category. Refused when it names somebody outside the book. */
export function columnsOfValues(values: z.infer<typeof billValues>, book: Book) {
  return {
    owner_id: ownerIn(book, values.amount_user),
    flow_type: values.flow_type,
    amount: values.amount,
    remark: values.remark ?? '',
  }
}
