import { randomUUID } from 'node:crypto'
import { link, readdir, rm } from 'node:fs/promises'
import { join } from 'node:path'
import { sql } from 'kysely'
import type { Services } from '../../core/Api'
import { business } from './store'

/**
 * When it was sent, and nothing else. The picture of a video has its name, too; that of an answer says so before it. No app
 * gives longer endings: with one the new name could be too long, and the files of others would wait for ever.
 */
const guessed = /^((?:reply-)?\d{13})((?:\.\w{1,10}){1,3})$/

/**
 * Whoever has the address of a file can open it, and earlier versions gave what was sent with a report, or with the
 * answer to it, names that can be guessed. They get others. Done again it changes nothing.
 */
export async function hideAttachments({
  db,
  filesFolder,
}: Pick<Services, 'db' | 'filesFolder'>): Promise<void> {
  const folder = `mx_sop/${business}`
  const people = await readdir(join(filesFolder, folder)).catch(() => [])
  for (const person of people) {
    const own = `${folder}/${person}`
    const parts = new Map<string, string>()
    for (const name of await readdir(join(filesFolder, own))) {
      const [, moment, ending] = guessed.exec(name) ?? []
      if (!moment || !ending) continue
      const part = parts.get(moment) ?? randomUUID()
      parts.set(moment, part)
      const hidden = `${moment}_${part}${ending}`
      // Cut off in between, it is still there under the name that the report tells.
      await link(join(filesFolder, own, name), join(filesFolder, own, hidden))
      const [from, to] = [`/files/${own}/${name}`, `/files/${own}/${hidden}`]
      await sql`update feedback set attachments = replace(attachments, ${`${from}"`}, ${`${to}"`})
        where user_id = ${Number(person)}`.execute(db)
      await db.updateTable('feedback_reply').set({ picture: to }).where('picture', '=', from).execute()
      await rm(join(filesFolder, own, name))
    }
  }
}
