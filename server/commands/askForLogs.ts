import { openDatabase } from '../core/database'
import { settings } from '../core/settings'
import { userOfNumber } from '../features/account/store'

const [phone = '', reason = ''] = process.argv.slice(2)

/** Asks the phone of a user for its logs. One that is off hears of it at its next start. */
const db = await openDatabase(settings.dataFolder)
const user = await userOfNumber(db, phone)
if (user && reason) {
  await db.insertInto('log_request').values({ user_id: user.id, reason }).execute()
  console.log(`The phone of ${phone} is asked. Its logs: npm run arrived log`)
} else {
  console.error(reason ? `Nobody signed in with ${phone}.` : 'npm run ask-for-logs NUMBER "the reason"')
  process.exitCode = 1
}
await db.destroy()
