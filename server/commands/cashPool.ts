import { changeByCommand } from '../core/changeByCommand'
import { openDatabase } from '../core/database'
import { settings } from '../core/settings'
import { SettingsFile } from '../core/settingsFile/SettingsFile'
import { beginPool, keepCashPool } from '../features/welfare/pool/store'

// Days of a period in a minute: ends the one that runs, or begins the next one at once.
const [what, seconds = '0'] = process.argv.slice(2)
if ((what !== 'end' && what !== 'start') || !/^\d+$/.test(seconds)) {
  console.error('Say "end" with the seconds that are left, such as "end 20", or "start".')
  process.exit(1)
}
const db = await openDatabase(settings.dataFolder)
const { cashPool } = new SettingsFile(settings.dataFolder, console.error).read()
const said = await changeByCommand(db, async (change) => {
  const running = await keepCashPool(change, cashPool)
  if (what === 'start') {
    if (running) return `Period ${running.id} runs.`
    return `Period ${(await beginPool(change, cashPool)).id} has begun.`
  }
  if (!running) return 'No period runs.'
  const ends_at = Date.now() + Number(seconds) * 1000
  await change.updateTable('cash_pool').set({ ends_at }).where('id', '=', running.id).execute()
  return `Period ${running.id} ends in ${seconds} seconds.`
})
await db.destroy()
console.log(said)
