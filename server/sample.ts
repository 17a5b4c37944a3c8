import { formatDate, minutePattern } from '../shared/dates'
import { bookOf } from './core/book'
import type { Database } from './core/database'
import { openDatabase } from './core/database'
import { settings } from './core/settings'
import { findOrCreateUser, now, userOfPhone } from './features/account/store'
import { createPair } from './features/match/store'

const people = [
  { phone: '+8613800000001', nickname: '安娜', gender: 2 },
  { phone: '+8613800000002', nickname: '小本', gender: 1 },
]

/** What is bought and earned again and again: category, remark, yuan, and how many days lie between. */
const habits: [category: string, remark: string, yuan: number, everyDays: number][] = [
  ['餐饮', '早饭', 12.5, 1],
  ['餐饮', '', 36, 2],
  ['交通', '地铁', 4, 1],
  ['蔬菜', '菜市场', 42.8, 3],
  ['咖啡', '', 19, 3],
  ['水果', '橙子', 25.9, 5],
  ['购物', '纸巾和洗衣液', 68.4, 9],
  ['娱乐', '电影票', 90, 11],
  ['住房', '房租', 3200, 31],
  ['工资', '', 12800, 31],
]

/** Loads two matched people and a month of bills. Run again it adds nothing. */
async function loadSampleData(db: Database): Promise<void> {
  const users = []
  for (const { phone, ...profile } of people) {
    const user = await findOrCreateUser(db, phone)
    await db
      .updateTable('user')
      .set({ ...profile, is_registered: 1 })
      .where('id', '=', user.id)
      .execute()
    users.push(user)
  }
  const [anna, ben] = users
  if (!anna || !ben) return
  const isMatched = await db
    .selectFrom('pair_member')
    .select('pair_id')
    .where('user_id', '=', anna.id)
    .executeTakeFirst()
  if (isMatched) {
    console.log('The sample data is there already.')
    return
  }
  const categories = await db.selectFrom('category').selectAll().execute()
  const today = new Date()
  const days = Array.from({ length: today.getDate() }, (_, index) => index)
  const bills = days.flatMap((daysAgo) =>
    habits
      .filter(([, , , everyDays]) => daysAgo % everyDays === 0)
      .map(([name, remark, yuan], index) => {
        const category = categories.find((one) => one.name === name)
        const time = new Date(today.getFullYear(), today.getMonth(), today.getDate() - daysAgo, 8 + index, 15)
        const owner = [anna.id, ben.id, null][(daysAgo + index) % 3] ?? null
        return {
          author_id: (daysAgo + index) % 2 ? anna.id : ben.id,
          acted_by: (daysAgo + index) % 2 ? anna.id : ben.id,
          owner_id: owner,
          flow_type: category?.flow_type ?? 'expense',
          amount: Math.round(yuan * 100),
          category_id: category?.id ?? 0,
          category_name: name,
          category_icon: `/icons/${category?.picture}`,
          remark,
          day: formatDate(time),
          flow_time: formatDate(time, minutePattern),
          asset_id: null,
          asset_name: '',
          asset_icon: '',
          images: '[]',
          request_id: `sample ${daysAgo} ${name} ${remark}`,
        }
      }),
  )
  await db.transaction().execute(async (change) => {
    const pair_id = await createPair(change, anna.id, ben.id)
    await change
      .insertInto('bill')
      .values(bills.map((bill) => ({ ...bill, pair_id })))
      .execute()
  })
  console.log(
    `${people.map(({ nickname, phone }) => `${nickname} ${phone.slice(3)}`).join(' and ')} share ${bills.length} bills.`,
  )
}

/** Changes that otherwise take days, or pages that aren't there yet: `npm run sample -- end-mascot 13800000003`. */
const changes: Record<string, (db: Database, userId: number) => Promise<string>> = {
  async 'end-mascot'(db, userId) {
    const { pair } = await bookOf(db, userId)
    if (!pair?.term_ends_at) return 'The mascot is not with this number.'
    await db.updateTable('pair').set({ term_ends_at: now() }).where('id', '=', pair.id).execute()
    return "The mascot's term has ended."
  },
  async 'add-vault'(db, userId) {
    await db.insertInto('vault').values({ user_id: userId, name: '旅行基金' }).execute()
    return 'The account has a vault.'
  },
  async 'remove-vaults'(db, userId) {
    await db.deleteFrom('vault').where('user_id', '=', userId).execute()
    return 'The account has no vault any more.'
  },
}

async function changeSomebody(db: Database, name: string, number = ''): Promise<string> {
  const change = changes[name]
  if (!change) return `No change is called "${name}". There are: ${Object.keys(changes).join(', ')}.`
  const user = await userOfPhone(db, `+86${number}`)
  return user ? change(db, user.id) : `Nobody has signed up with the number "${number}".`
}

const [changeName, number] = process.argv.slice(2)
const db = await openDatabase(settings.dataFolder)
if (changeName) console.log(await changeSomebody(db, changeName, number))
else await loadSampleData(db)
await db.destroy()
