import { addDays, addMonths, formatDate } from '../../shared/dates'
import type { Change } from '../core/database'
import type { User } from '../core/schema'
import { bookTransfer, entryOf, namesOf, requireAsset } from '../features/asset/store'

/** Name, kind, picture, opening balance in yuan, and the categories of the bills that are booked on it. */
type SampleAsset = [name: string, type: string, picture: string, yuan: number, categories: string[]]

const cash: SampleAsset = ['现金', '现金', 'cash', 800, ['蔬菜']]
const wallet: SampleAsset = [
  '支付宝',
  '支付宝',
  'phone-wallet',
  4000,
  ['餐饮', '交通', '咖啡', '水果', '购物', '娱乐'],
]
const annasCard: SampleAsset = ['工资卡', '招商银行', 'bank-merchants', 12_000, ['工资', '住房']]
const bensCard: SampleAsset = ['储蓄卡', '建设银行', 'bank-building', 9000, ['工资', '住房', '餐饮']]
const bensWallet: SampleAsset = [
  '微信钱包',
  '微信钱包',
  'chat-wallet',
  2500,
  ['交通', '咖啡', '水果', '奶茶'],
]

/** What the bills of each move, of this month and the two before it. Anna has also moved money herself, and counted her cash. */
export async function addSampleAssets(change: Change, anna: User, ben: User): Promise<void> {
  const today = formatDate(new Date())
  const [from, to, counted] = [
    await addAsset(change, anna, annasCard, 1),
    await addAsset(change, anna, wallet, 2),
    await addAsset(change, anna, cash, 3),
  ]
  await addAsset(change, ben, bensCard, 1)
  await addAsset(change, ben, bensWallet, 2)
  const { balance } = await requireAsset(change, anna.id, counted.id, today)
  const transfer = { flow_type: 'transfer', category_name: '资产转账' }
  const day = addDays(today, -2)
  await bookTransfer(change, anna.id, [
    { ...entryOf(from, `${day} 12:30`), ...transfer, amount: -100_000, category_icon: to.icon },
    { ...entryOf(to, `${day} 12:30`), ...transfer, amount: 100_000, category_icon: from.icon },
  ])
  await change
    .insertInto('bill')
    .values({
      ...entryOf(counted, `${today} 08:00`),
      flow_type: 'record',
      category_name: '余额调整',
      category_icon: counted.icon,
      amount: -1350,
      balance_before: balance,
    })
    .execute()
}

async function addAsset(change: Change, user: User, asset: SampleAsset, sort: number) {
  const [name, type_name, picture, yuan, categories] = asset
  const added = await change
    .insertInto('asset')
    .values({
      user_id: user.id,
      name,
      type_name,
      icon: `/icons/asset/${picture}.svg`,
      opening_balance: yuan * 100,
      sort,
    })
    .returningAll()
    .executeTakeFirstOrThrow()
  await change
    .updateTable('bill')
    .set(namesOf(added))
    .where('author_id', '=', user.id)
    .where('category_name', 'in', categories)
    .where('day', '>=', addMonths(`${formatDate(new Date()).slice(0, 8)}01`, -2))
    .execute()
  return added
}
