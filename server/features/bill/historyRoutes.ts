import { z } from 'zod'
import { TMMessageBodyType } from '../../../shared/records/message'
import type { Api } from '../../core/Api'
import { shownAddress } from '../../core/addresses'
import { bookOf } from '../../core/book'
import { Refusal } from '../../core/Refusal'
import { othersFirst } from '../../core/Turns'
import { readNoticesTo } from '../notice/store'
import { copyBills, countsOf, earlierPairings, earlierPairingsPage } from './earlierPairings'
import { billChanged } from './messages'
import type { BillsChanged } from './stretches'

const mascot = '/icons/mascot.svg'
const unknownPairing = '没有找到这段匹配记录'
const restored = z.object({
  match_id: z.int(unknownPairing),
  /** None for the bills of all. */
  amount_user: z.int('账单归属不正确').nullish(),
})

/** The bills of a pairing stay with it when it ends. People can bring them into their present book. */
export function historyRoutes(api: Api): void {
  const { db } = api.services

  api.on('GET', '/api/flows/history', {}, async ({ caller, origin }) => {
    const histories = []
    for (const pairing of await earlierPairings(db, caller.id)) {
      const { id, self, ta } = pairing
      await othersFirst()
      histories.push({
        match_id: id,
        start_date: self.started_at.slice(0, 10),
        end_date: self.ended_at?.slice(0, 10),
        self_id: self.user_id,
        self_nickname: self.nickname,
        self_avatar: shownAddress(self.avatar ?? '', origin),
        self_gender: self.gender,
        ta_id: ta.user_id,
        ta_nickname: ta.nickname,
        ta_avatar: shownAddress(ta.term_ends_at ? mascot : (ta.avatar ?? ''), origin),
        ta_gender: ta.gender,
        currency_code: self.currency_code,
        ...(await countsOf(db, pairing)),
      })
    }
    await api.change((change, tell) => readNoticesTo(change, tell, caller.id, earlierPairingsPage))
    return { histories }
  })

  api.on('POST', '/api/flows/history', { body: restored, bringsMany: true }, async (call) => {
    const { count } = await api.onceInSteps<BillsChanged>(call, async (change, tell, last) => {
      const { match_id, amount_user } = call.body
      const book = await bookOf(change, call.caller.id)
      const pair_id = book.pair?.id
      // What somebody wanted to have beside the mascot comes before no partner.
      if (last && last.pair_id !== pair_id) throw new Refusal('匹配关系有变化，没有全部导入')
      const pairing = (await earlierPairings(change, call.caller.id)).find(({ id }) => id === match_id)
      if (!pairing) throw new Refusal(unknownPairing)
      const copied = await copyBills(change, pairing, book, amount_user, last?.rest ?? undefined)
      const count = (last?.count ?? 0) + copied.count
      if (!copied.rest && count > 0 && book.partner) {
        // Categories may have come along.
        for (const id of [call.caller.id, book.partner.id])
          await tell(id, { type: TMMessageBodyType.appConfigChange })
        await tell(book.partner.id, billChanged(0))
      }
      return { pair_id, count, rest: copied.rest }
    })
    return { count }
  })
}
