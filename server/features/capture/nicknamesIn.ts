import { type Book, hasRealPartner } from '../../core/book'
import type { Database } from '../../core/database'

/** What both who keep a book call themselves. The mascot has no name that a list would tell. */
export async function nicknamesIn(db: Database, book: Book): Promise<[own: string, partner: string]> {
  const own = await db.selectFrom('user').select('nickname').where('id', '=', book.userId).executeTakeFirst()
  return [own?.nickname ?? '', (hasRealPartner(book) && book.partner?.nickname) || '']
}
