import { z } from 'zod'

/** The amounts that can be withdrawn, in cents; a negative one is everything. */
export const withdrawChoices = z.array(
  z.strictObject({
    amount: z.int().refine((amount) => amount !== 0, 'an amount'),
    text: z.string().min(1),
    /** Above the corner of the tile. */
    tag: z.string().default(''),
  }),
)

export const shippedWithdrawChoices: z.infer<typeof withdrawChoices> = [
  { amount: 100, text: '1元', tag: '小额快提' },
  { amount: 500, text: '5元', tag: '' },
  { amount: 1000, text: '10元', tag: '' },
  { amount: 2000, text: '20元', tag: '' },
  { amount: 5000, text: '50元', tag: '' },
  { amount: -1, text: '全部提现', tag: '' },
]
