import { z } from 'zod'
import type { ChangeableField } from '../../../shared/records/bill'
import { longestAddress, type Stored } from '../../core/addresses'
import type { Book } from '../../core/book'
import { isMoment } from '../../core/dateQueries'
import { billValues, columnsOfValues } from './billValues'

const wrongTime = '账单日期不正确'
export const moment = z.string(wrongTime).refine(isMoment, wrongTime)
const address = z.string().max(longestAddress, '文字过长')
/** The addresses of all pictures of a bill, each of some hundred characters: a month has thousands of bills. */
const longestImages = 2000

/** Comments and reactions that come along are a stale copy and aren't looked at. */
export const billBody = billValues.extend({
  lat: z.number('位置不正确').min(-90, '位置不正确').max(90, '位置不正确').nullish(),
  lng: z.number('位置不正确').min(-180, '位置不正确').max(180, '位置不正确').nullish(),
  date: moment,
  flow_time: moment,
  auto: z.boolean().nullish(),
  asset_icon: address.nullish(),
  images: z
    .array(address)
    .max(20, '图片过多')
    .refine((images) => images.join().length <= longestImages, '图片过多')
    .nullish(),
})

/** The same as it is stored, but for category, account and how it was recorded. */
export function columnsOf(
  body: z.infer<typeof billBody>,
  book: Book,
  stored: Stored,
  keptImages: string[] = [],
) {
  return {
    ...columnsOfValues(body, book),
    acted_by: book.userId,
    day: body.date.slice(0, 10),
    flow_time: body.flow_time,
    images: JSON.stringify(
      (body.images ?? []).map((address) => stored(address, ...keptImages)).filter(Boolean),
    ),
  }
}

/** Where a changed field stands. Category and account have columns of their own. */
export const columnOfField: Record<
  Exclude<ChangeableField, `amount_type${string}` | `asset_${string}`>,
  keyof ReturnType<typeof columnsOf>
> = {
  amount: 'amount',
  amount_user: 'owner_id',
  flow_type: 'flow_type',
  remark: 'remark',
  date: 'day',
  flow_time: 'flow_time',
  images: 'images',
}

/** Of all together: whatever reads bills elsewhere finds no pictures, and somebody adds a few. */
const mostImages = 200

/** Many at once. What was read somewhere may have no time of day. */
export const billsBody = (most: number) =>
  z.object({
    list: z
      .array(billBody.extend({ flow_time: moment.nullish() }), '请选择要导入的账单')
      .min(1, '请选择要导入的账单')
      .max(most, '一次导入的账单过多')
      .refine(
        (list) => list.reduce((sum, { images }) => sum + (images?.length ?? 0), 0) <= mostImages,
        '图片过多',
      ),
  })
