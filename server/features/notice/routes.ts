import type { Api } from '../../core/Api'

const noticesShown = 200

export function noticeRoutes(api: Api): void {
  const { db } = api.services

  api.on('GET', '/api/notifications', {}, async ({ caller }) => {
    const ofCaller = db.selectFrom('notice').where('user_id', '=', caller.id)
    const notices = await ofCaller.selectAll().orderBy('id', 'desc').limit(noticesShown).execute()
    const { unread } = await ofCaller
      .where('is_read', '=', 0)
      .select(({ fn }) => fn.countAll<number>().as('unread'))
      .executeTakeFirstOrThrow()
    const none = { unread: 0, notifications: [] }
    return {
      user_message: {
        unread,
        notifications: notices.map((notice) => ({
          id: notice.id,
          content: notice.content,
          datetime: notice.at,
          route: '/bill/select_transaction_details',
          link: '',
          status: notice.is_read,
          title: '',
          image: '',
          flow_id: notice.bill_id,
          reaction_id: notice.reaction_id === null ? '' : String(notice.reaction_id),
        })),
      },
      system_message: none,
      campaign_message: none,
    }
  })
}
