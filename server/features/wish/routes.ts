import type { z } from 'zod'
import { TMMessageBodyType } from '../../../shared/records/message'
import type { Api } from '../../core/Api'
import { type Stored, shownAddress } from '../../core/addresses'
import { bookOf, isNotOthers, requireNotOthers, requirePair } from '../../core/book'
import { now } from '../../core/moments'
import { requireRoom } from '../../core/requireRoom'
import { lightPictures } from '../file/lightPictures'
import { storedCover } from '../plan/covers'
import { completedWish, newWish } from './rules'
import { shownWishes } from './shownWishes'
import { mostWishes, requireFreeWish, requireOpenWish, wishesOf } from './store'
import { shownThingPages } from './things'

const wishesChanged = { type: TMMessageBodyType.wish }
const purpose = '一起许愿'

export function wishRoutes(api: Api): void {
  const { db } = api.services
  const light = lightPictures(api.services)

  api.on('GET', '/api/wishes', {}, async (call) => ({
    list: await shownWishes(db, await bookOf(db, call.caller.id), call),
  }))

  api.on('GET', '/api/wish/item', {}, async ({ origin }) => shownThingPages(origin))

  /** The phone that makes or completes one loads them by itself. */
  api.on('POST', '/api/wish', { body: newWish }, (call) =>
    api.once<{ id: number }>(call, async (change, tell, made) => {
      const book = await bookOf(change, call.caller.id)
      const pair_id = requirePair(book, purpose).id
      const values = { ...columnsOf(call.body, light(call)), end_day: call.body.end_time }
      const old =
        made && (await wishesOf(change, book).select('id').where('id', '=', made.id).executeTakeFirst())
      if (!old) await requireRoom(wishesOf(change, book).where(isNotOthers(book)), mostWishes, '个心愿')
      const { id } = old
        ? await change
            .updateTable('wish')
            .set(values)
            .where('id', '=', old.id)
            .returning('id')
            .executeTakeFirstOrThrow()
        : await change
            .insertInto('wish')
            .values({ ...values, pair_id })
            .returning('id')
            .executeTakeFirstOrThrow()
      if (book.partner) await tell(book.partner.id, wishesChanged)
      const { title, target, end_time } = call.body
      return { id, title, target, end_time, cover: shownAddress(values.cover, call.origin) }
    }),
  )

  api.on('PUT', '/api/wish/complete/:id{[0-9]+}', { body: completedWish }, (call) =>
    api.once<{ id: number }>(call, async (change, tell, made) => {
      const book = await bookOf(change, call.caller.id)
      requirePair(book, purpose)
      const asked = Number(call.param('id'))
      const requireWish = made?.id === asked ? requireFreeWish : requireOpenWish
      const { id, cover, brought_by } = await requireWish(change, book, asked)
      requireNotOthers(book, brought_by)
      const values = { ...columnsOf(call.body, light(call), cover), completed_at: now() }
      await change.updateTable('wish').set(values).where('id', '=', id).execute()
      if (book.partner) await tell(book.partner.id, wishesChanged)
      return { id }
    }),
  )

  api.on('DELETE', '/api/wish/:id{[0-9]+}', {}, (call) =>
    api.once(call, async (change, tell) => {
      const book = await bookOf(change, call.caller.id)
      requirePair(book, purpose)
      const { id, brought_by } = await requireFreeWish(change, book, Number(call.param('id')))
      requireNotOthers(book, brought_by)
      await change.deleteFrom('wish').where('id', '=', id).execute()
      for (const reader of [book.userId, book.partner?.id]) if (reader) await tell(reader, wishesChanged)
      return {}
    }),
  )
}

const columnsOf = (
  { title, remark, cover, target }: z.infer<typeof completedWish>,
  stored: Stored,
  keptCover?: string,
) => ({
  title,
  remark: remark || null,
  cover: storedCover(cover, stored, keptCover),
  target,
})
