import { formatDate, parseDate } from '../shared/dates'
import { openDatabase } from './core/database'
import { LiveMessages } from './core/LiveMessages'
import { settings } from './core/settings'
import { bookDueRules } from './features/regular/booking'

// Books the scheduled rules as if it were that day, so that a month can be tried in a minute.
const day = process.argv[2] ?? formatDate(new Date())
if (!parseDate(day)) {
  console.error('Name a day as 2027-01-31.')
  process.exit(1)
}
const db = await openDatabase(settings.dataFolder)
const live = new LiveMessages(db)
await db
  .transaction()
  .execute((change) => bookDueRules(change, (user, message) => live.write(change, user, message), day))
await db.destroy()
console.log(`Everything due until ${day} is booked.`)
