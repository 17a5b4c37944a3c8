import { addDays, formatDate } from '../shared/dates'
import { bookOf } from './core/book'
import type { Database } from './core/database'
import { openDatabase } from './core/database'
import { settings } from './core/settings'
import { findOrCreateUser, now, userOfPhone } from './features/account/store'
import { createPair } from './features/match/store'
import { fillSampleBook } from './sampleBook'

const people = [
  { phone: '+8613800000001', nickname: '安娜', gender: 2 },
  { phone: '+8613800000002', nickname: '小本', gender: 1 },
]

/** Loads two matched people and three months of bills. Run again it adds nothing. */
async function loadSampleData(db: Database): Promise<void> {
  const users = []
  for (const { phone, ...profile } of people) {
    const { id } = await findOrCreateUser(db, phone)
    const user = await db
      .updateTable('user')
      .set({ ...profile, is_registered: 1 })
      .where('id', '=', id)
      .returningAll()
      .executeTakeFirstOrThrow()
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
  const bills = await db
    .transaction()
    .execute(async (change) => fillSampleBook(change, await createPair(change, anna.id, ben.id), anna, ben))
  const names = people.map(({ nickname, phone }) => `${nickname} ${phone.slice(3)}`)
  console.log(`${names.join(' and ')} share ${bills} bills.`)
}

/** Changes that otherwise take days, or pages that aren't there yet: `npm run sample -- end-mascot 13800000003`. */
const changes: Record<string, (db: Database, userId: number, value: string) => Promise<string>> = {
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
  /** So many days ago: some things show only to newer or to older members. */
  async registered(db, userId, days) {
    const registered_at = `${addDays(formatDate(new Date()), -days)} 08:00:00`
    await db.updateTable('user').set({ registered_at }).where('id', '=', userId).execute()
    return `The account was registered on ${registered_at}.`
  },
}

async function changeSomebody(db: Database, name: string, number = '', value = ''): Promise<string> {
  const change = changes[name]
  if (!change) return `No change is called "${name}". There are: ${Object.keys(changes).join(', ')}.`
  const user = await userOfPhone(db, `+86${number}`)
  return user ? change(db, user.id, value) : `Nobody has signed up with the number "${number}".`
}

const [changeName, number, value] = process.argv.slice(2)
const db = await openDatabase(settings.dataFolder)
if (changeName) console.log(await changeSomebody(db, changeName, number, value))
else await loadSampleData(db)
await db.destroy()
