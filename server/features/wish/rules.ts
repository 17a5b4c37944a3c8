import { z } from 'zod'
import { dayQuery, isMoment } from '../../core/dateQueries'
import { withoutUnseen } from '../account/rules'
import { amountSaved, coverAddress } from '../plan/rules'

const noTitle = '心愿名称不能为空'

const textUpTo = (longest: number) =>
  z
    .string()
    .trim()
    .refine((text) => [...text].length <= longest, '文字过长')

const wish = z.object({
  title: textUpTo(8)
    .overwrite(withoutUnseen)
    .refine((title) => title !== '', noTitle),
  cover: coverAddress,
  target: amountSaved,
})

export const newWish = wish.extend({
  remark: textUpTo(25).default(''),
  end_time: z.union([z.literal(''), dayQuery.refine(isMoment)], '日期不正确').default(''),
})

/** What became of it, with a story in place of the remark. */
export const completedWish = wish.extend({ remark: textUpTo(80).default('') })
