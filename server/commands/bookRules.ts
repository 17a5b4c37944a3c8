import { formatDate, parseDate } from '../../shared/dates'
import { changeByCommand } from '../core/changeByCommand'
import { openDatabase } from '../core/database'
import { type DueIn, type DueWork, doDue } from '../core/everyMinute'
import { settings } from '../core/settings'
import { SettingsFile } from '../core/settingsFile/SettingsFile'
import { remindOfTasks } from '../features/assistant/reminder'
import { bookDueRules } from '../features/bill/scheduled/booking'
import { scheduleMessages } from '../features/chat/scheduled'
import { remind } from '../features/notice/reminders'
import { saveByPlans } from '../features/vault/savings'

// Does what is due as if it were that day, so that a month can be tried in a minute.
const [day = formatDate(new Date()), time] = process.argv.slice(2)
if (!parseDate(day) || (time && !/^([01]\d|2[0-3]):[0-5]\d$/.test(time))) {
  console.error('Name a day as 2027-01-31, and a time of day as 07:05.')
  process.exit(1)
}
const settingsFile = new SettingsFile(settings.dataFolder, console.error)
const db = await openDatabase(settings.dataFolder)
const works: Record<string, DueWork> = {
  booking: bookDueRules,
  'automatic savings': saveByPlans,
  'messages of butlers': scheduleMessages,
  ...(time && { reminders: remind, 'open tasks': remindOfTasks(() => settingsFile.read()) }),
}
const due: DueIn = { db, log: console.error, change: (make) => changeByCommand(db, make) }
for (const [name, work] of Object.entries(works)) await doDue(due, name, work, time ? `${day} ${time}` : day)
await db.destroy()
console.log(
  time ? `Bills and reminders due until ${day} ${time} are out.` : `Everything due until ${day} is booked.`,
)
