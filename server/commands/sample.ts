import { addDays, formatDate } from '../../shared/dates'
import { assistantGoals } from '../../shared/records/assistant'
import { TMMessageBodyType } from '../../shared/records/message'
import { bookOf } from '../core/book'
import { changeByCommand } from '../core/changeByCommand'
import type { Database } from '../core/database'
import { openDatabase } from '../core/database'
import { LiveMessages } from '../core/LiveMessages'
import { now } from '../core/moments'
import { settings } from '../core/settings'
import { SettingsFile } from '../core/settingsFile/SettingsFile'
import { userOfNumber } from '../features/account/store'
import { goalBody, saveGoal } from '../features/assistant/goals'
import { giveButler } from '../samples/sampleButler'
import { fillCategory } from '../samples/sampleCategory'
import { putChallengeOn } from '../samples/sampleChallenge'
import { addSampleCoupons } from '../samples/sampleCoupons'
import { loadSampleData } from '../samples/sampleData'
import { addEarlierPartners } from '../samples/sampleHistory'
import { openTasksAgain } from '../samples/sampleTasks'
import { openSampleVault } from '../samples/sampleVaults'

/** Changes that otherwise take days, or pages that aren't there yet: `npm run sample -- end-mascot 13800000003`. */
const changes: Record<string, (db: Database, userId: number, value: string) => Promise<string>> = {
  async 'end-mascot'(db, userId) {
    const { pair } = await bookOf(db, userId)
    if (!pair?.term_ends_at) return 'The mascot is not with this number.'
    await db.updateTable('pair').set({ term_ends_at: now() }).where('id', '=', pair.id).execute()
    return "The mascot's term has ended."
  },
  /** As the guide gives it, or "none". */
  async goal(db, userId, type) {
    const body = goalBody.safeParse({ goal_type: type })
    if (type !== 'none' && !body.success)
      return `A goal is "none" or ${assistantGoals.map(({ value }) => `"${value}"`).join(', ')}.`
    await db.transaction().execute(async (change) => {
      await change.deleteFrom('goal').where('user_id', '=', userId).execute()
      if (body.success) await saveGoal(change, userId, body.data)
    })
    return body.success ? `The goal is "${type}" now.` : 'There is no goal any more.'
  },
  /** For 历史数据. */
  async 'earlier-partners'(db, userId) {
    const names = await db.transaction().execute((change) => addEarlierPartners(change, userId))
    return `The person has kept a book with ${names.join(' and ')} before.`
  },
  async 'add-vault'(db, userId) {
    await changeByCommand(db, (change, tell) => openSampleVault(change, tell, userId))
    return 'The account has a vault.'
  },
  async 'remove-vaults'(db, userId) {
    await db.deleteFrom('vault').where('user_id', '=', userId).execute()
    return 'The account has no vault any more.'
  },
  /** An empty one has no money for savings. */
  async alipay(db, userId, state) {
    if (state !== 'empty' && state !== 'full') return 'Alipay is "empty" or "full".'
    await db.deleteFrom('empty_wallet').where('user_id', '=', userId).execute()
    if (state === 'empty') await db.insertInto('empty_wallet').values({ user_id: userId }).execute()
    return `The person's Alipay is ${state}.`
  },
  async challenge(db, userId, value) {
    const number = Number(value)
    if (!Number.isInteger(number) || number < 1) return 'Name a day of the challenge: the first is 1.'
    await db.transaction().execute((change) => putChallengeOn(change, userId, number))
    return `Today is day ${number} of the challenge.`
  },
  /** "egg 5" hatches in 5 seconds, "bear 20 80" is sad and full. */
  butler(db, userId, state) {
    const { butler } = new SettingsFile(settings.dataFolder, console.error).read()
    return changeByCommand(db, (change, tell) => giveButler(change, tell, userId, state, butler))
  },
  async 'home-page'(db, userId, page) {
    if (page !== 'new' && page !== 'classic') return 'The home page is "new" or "classic".'
    await setFlag(db, userId, { new_home_page: Number(page === 'new') })
    return `The account sees the ${page} home page.`
  },
  async screenshots(db, userId, state) {
    if (state !== 'on' && state !== 'off') return 'Bills from screenshots are "on" or "off".'
    await setFlag(db, userId, { show_ocr: Number(state === 'on') })
    return `Bills from screenshots are ${state}.`
  },
  /** The assistant's tasks of today, as if nothing had been done. */
  async 'fresh-tasks'(db, userId) {
    await db.transaction().execute((change) => openTasksAgain(change, userId, formatDate(new Date())))
    return 'All tasks of today are open again.'
  },
  /** To delete it, for example. */
  async 'fill-category'(db, userId, count) {
    const billCount = Number(count) || 600
    const name = await db.transaction().execute((change) => fillCategory(change, userId, billCount))
    return `The category "${name}" has ${billCount} bills and 2 scheduled ones.`
  },
  /** So many days ago: some things show only to newer or to older members. */
  async registered(db, userId, days) {
    const registered_at = `${addDays(formatDate(new Date()), -days)} 08:00:00`
    await db.updateTable('user').set({ registered_at }).where('id', '=', userId).execute()
    return `The account was registered on ${registered_at}.`
  },
}

/** The person's phones look at the profile again. */
async function setFlag(
  db: Database,
  userId: number,
  flag: { new_home_page: number } | { show_ocr: number },
): Promise<void> {
  await db.updateTable('user').set(flag).where('id', '=', userId).execute()
  await new LiveMessages(db).write(db, userId, { type: TMMessageBodyType.state })
}

async function changeSomebody(db: Database, name: string, number = '', value = ''): Promise<string> {
  const change = changes[name]
  if (!change) return `No change is called "${name}". There are: ${Object.keys(changes).join(', ')}.`
  const user = await userOfNumber(db, number)
  return user ? change(db, user.id, value) : `Nobody has signed up with the number "${number}".`
}

const [changeName, number, ...values] = process.argv.slice(2)
const db = await openDatabase(settings.dataFolder)
const isEmpty = changeName === 'empty-book'
if (changeName && !isEmpty) console.log(await changeSomebody(db, changeName, number, values.join(' ')))
else {
  const file = new SettingsFile(settings.dataFolder, console.error)
  console.log(await loadSampleData(db, file.read(), { isEmpty }))
  if (!isEmpty) addSampleCoupons(settings.dataFolder)
}
await db.destroy()
