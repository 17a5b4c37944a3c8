import { openDatabase } from '../core/database'
import { momentText } from '../core/moments'
import { printable } from '../core/output'
import { settings } from '../core/settings'
import { countReports, lastReports } from '../features/operator/store'

const most = 50
/** Characters. The text of a payment's screen has as many; anybody may send a million. */
const longest = 20_000

/** Prints what phones have told: how much of each kind, or the last ones of the kind that is named. */
const [kind] = process.argv.slice(2)
const db = await openDatabase(settings.dataFolder)
if (kind) {
  for (const { at, user_id, device_id, content } of await lastReports(db, kind, most)) {
    const sender = user_id ? `user ${user_id}` : `device ${printable(device_id)}`
    console.log(`${momentText(at)}  ${sender}\n${printable(content.slice(0, longest))}\n`)
  }
} else {
  const kinds = await countReports(db)
  for (const { kind, count, last } of kinds)
    console.log(`${kind.padEnd(10)}${String(count).padStart(7)}   last ${momentText(last)}`)
  console.log(kinds.length ? '\nnpm run arrived KIND prints the last ones.' : 'Nothing has arrived yet.')
}
await db.destroy()
