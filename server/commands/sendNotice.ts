import { existsSync } from 'node:fs'
import { setTimeout as pause } from 'node:timers/promises'
import { fileURLToPath } from 'node:url'
import { parseArgs } from 'node:util'
import { isRoutePath } from '../../shared/routes'
import { isHttpAddress } from '../core/addresses'
import { changeByCommand } from '../core/changeByCommand'
import { openDatabase } from '../core/database'
import { settings } from '../core/settings'
import { userOfNumber } from '../features/account/store'
import { notify } from '../features/notice/store'

const usage = `npm run notice -- system|campaign NUMBER|all --title "…" [--text "…"] [--picture FILE] [--route /… | --link https://…]`

const text = { type: 'string', default: '' } as const
const { positionals, values } = parseArgs({
  allowPositionals: true,
  options: { title: text, text, picture: text, route: text, link: text },
})

/** A file of the folder "icons", or a web address. */
function pictureAt(name: string): string | null {
  if (!name || isHttpAddress(name)) return name
  return existsSync(fileURLToPath(new URL(`../web/icons/${name}`, import.meta.url))) ? `/icons/${name}` : null
}

/** The server stands still while a command writes: so many get it at once, and then (ms) it has its turn. */
const atOnce = 200
const pauseBetween = 20

/** Puts a notice into the message centre of one person, or of everybody. */
async function send(): Promise<string | null> {
  const [kind, to = ''] = positionals
  const { title, text: content, picture, route, link } = values
  const image = pictureAt(picture)
  if ((kind !== 'system' && kind !== 'campaign') || !to || !title) return usage
  if (image === null || (kind === 'campaign' && !image))
    return 'A campaign shows a picture of server/web/icons/.'
  if (link && !isHttpAddress(link)) return `A link begins with https://, unlike ${link}.`
  if (route && !isRoutePath(route.split('?')[0] ?? '')) return `The app has no page ${route}.`
  const db = await openDatabase(settings.dataFolder)
  const user = await userOfNumber(db, to)
  const everybody = db.selectFrom('identity').select('user_id as id').distinct()
  const people = to === 'all' ? await everybody.execute() : user ? [user] : []
  for (let first = 0; first < people.length; first += atOnce) {
    if (first > 0) await pause(pauseBetween)
    await changeByCommand(db, async (change, tell) => {
      for (const { id } of people.slice(first, first + atOnce))
        await notify(change, tell, { user_id: id, kind, title, content, image, route, link })
    }).catch((error) => {
      throw new Error(`Only ${first} of ${people.length} people have the notice: ${error.message}`)
    })
  }
  await db.destroy()
  if (people.length === 0) return `Nobody signed in with ${to}.`
  console.log(`${people.length} ${people.length === 1 ? 'person has' : 'people have'} the notice.`)
  return null
}

const problem = await send()
if (problem) {
  console.error(problem)
  process.exitCode = 1
}
