import { NotificationType } from '../../../shared/records/notice'
import type { Api } from '../../core/Api'
import { shownAddress } from '../../core/addresses'
import { bookOf } from '../../core/book'
import { shownMoment } from '../../core/moments'
import { Refusal } from '../../core/Refusal'
import type { Notice } from '../../core/schema'
import { noticesOf } from './store'

const shown = (notice: Notice, origin: string) => ({
  id: notice.id,
  content: notice.content,
  datetime: shownMoment(notice.at),
  route: notice.bill_id === null ? notice.route : '/bill/select_transaction_details',
  link: notice.link,
  status: notice.is_read,
  title: notice.title,
  image: shownAddress(notice.image, origin),
  flow_id: notice.bill_id ?? 0,
  reaction_id: notice.reaction_id === null ? '' : String(notice.reaction_id),
})

export function noticeRoutes(api: Api): void {
  const { db } = api.services

  api.on('GET', '/api/notifications', {}, async ({ caller, origin }) => {
    const book = await bookOf(db, caller.id)
    const group = async (kind: Notice['kind']) => {
      const notices = await noticesOf(db, book, kind)
      // Older ones can't be opened, and would be counted for ever.
      const unread = notices.filter(({ is_read }) => !is_read).length
      return { unread, notifications: notices.map((notice) => shown(notice, origin)) }
    }
    const kinds = NotificationType.members.map(async (kind) => [kind.group, await group(kind.name)])
    return Object.fromEntries(await Promise.all(kinds))
  })

  const markRead = (path: string, comparison: '=' | '!=') =>
    api.on('PUT', path, {}, (call) =>
      api.once(call, async (change) => {
        const marked = await change
          .updateTable('notice')
          .set({ is_read: 1 })
          .where('id', '=', Number(call.param('id')))
          .where('user_id', '=', call.caller.id)
          .where('kind', comparison, NotificationType.campaign.name)
          .returning('id')
          .executeTakeFirst()
        // Without words: the page says itself that the bill of this notice is gone.
        if (!marked) throw new Refusal('', 404)
      }),
    )
  markRead('/api/notification/:id{[0-9]+}', '!=')
  markRead('/api/notification/campaign/:id{[0-9]+}', '=')
}
