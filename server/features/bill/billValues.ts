import { z } from 'zod'
import type { Book } from '../../core/book'
import { Refusal } from '../../core/Refusal'
import { storedAddress } from './rules'

const text = (longest: number) => z.string().max(longest, '文字过长').nullish()
const cents = z.number('金额不正确').int('金额不正确')

/** What bills and scheduled rules have in common, as the app sends it. */
export const billValues = z.object({
  amount: cents.min(0, '金额必须大于等于 0 哦~').max(1e13, '金额过大'),
  amount_user: z.number('账单归属不正确').int('账单归属不正确').nullish(),
  amount_type: z.string('请选择类别').min(1, '请选择类别').max(50, '文字过长'),
  amount_type_id: z.number().int().nullish(),
  amount_type_icon: text(1000),
  remark: text(200),
  flow_type: z.enum(['expense', 'income'], '账单类型不正确'),
  asset_name: text(50),
  asset_id: z.number().int().nullish(),
})

/** The same as it is stored. Refused when it names somebody outside the book. */
export function columnsOfValues(
  values: z.infer<typeof billValues>,
  { userId, partner }: Book,
  origin: string,
) {
  // Old apps send 0 for what belongs to both.
  const owner_id = values.amount_user || null
  if (owner_id !== null && owner_id !== userId && owner_id !== partner?.id) {
    throw new Refusal('账单归属不正确')
  }
  return {
    owner_id,
    flow_type: values.flow_type,
    amount: values.amount,
    category_id: values.amount_type_id ?? 0,
    category_name: values.amount_type,
    category_icon: storedAddress(values.amount_type_icon ?? '', origin),
    remark: values.remark ?? '',
    asset_id: values.asset_id || null,
    asset_name: values.asset_name ?? '',
  }
}
