import { type Book, hasRealPartner } from '../../core/book'
import type { Database } from '../../core/database'
import { givenNameOf } from '../../core/givenNameOf'
import type { Butler } from '../../core/schema'
import { noNames } from '../../core/words'
import { nicknamesOf } from '../butler/store'
import { knowsThing } from '../category/categoryByWords'

/** What the partner is called in the chat. Somebody with the name of a thing is only known as 老婆 or the like. */
export async function namesOfPartner(db: Database, book: Book, { pair_id }: Butler): Promise<string[]> {
  if (!book.partner || !hasRealPartner(book)) return []
  const names = [book.partner.nickname, (await nicknamesOf(db, pair_id)).get(book.partner.id) ?? '']
  return toldApart(names)
}

/** Whoever is called 陆一鸣 is called 一鸣, too. Nobody called like a thing or a day is told from it. */
export const toldApart = (names: string[]): string[] =>
  [...names, ...names.map(givenNameOf)].filter(
    (name) => name.length > 1 && !knowsThing(name) && !noNames.test(name),
  )
