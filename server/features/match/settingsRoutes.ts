import { z } from 'zod'
import { lastStartDay } from '../../../shared/months'
import { TMMessageBodyType } from '../../../shared/records/message'
import type { Api } from '../../core/Api'
import { bookOf } from '../../core/book'
import { Refusal } from '../../core/Refusal'
import { keepPresentTargets } from '../budget/targets'
import { notifyAnew } from '../notice/store'
import { type Currency, currencies, currencyOf } from './currencies'

const notOffered = '暂不支持该币种'
const currencyBody = z
  .object({ currency_code: z.string(notOffered), currency_symbol: z.string(notOffered) }, notOffered)
  .refine(
    ({ currency_code, currency_symbol }) =>
      currencies.some(({ code, symbol }) => code === currency_code && symbol === currency_symbol),
    notOffered,
  )

const wrongDay = `起始日只能是1到${lastStartDay}日`
const startDayBody = z.object(
  { start_day: z.int(wrongDay).min(1, wrongDay).max(lastStartDay, wrongDay) },
  wrongDay,
)

const settingsChanged = { type: TMMessageBodyType.notification }

const shown = ({ code, symbol, flag }: Currency, origin: string) => ({
  national_flag: `${origin}/icons/flags/${flag}`,
  currency_code: code,
  currency_symbol: symbol,
})

/** What the partners have set for their book. */
export function bookSettingsRoutes(api: Api): void {
  const { db } = api.services
  const noPartner = () => new Refusal('匹配搭子后才能设置哦~')

  api.on('GET', '/api/settings/currencies', {}, async ({ origin }) =>
    currencies.map((currency) => shown(currency, origin)),
  )

  api.on('GET', '/api/settings/currency', {}, async ({ caller, origin }) =>
    shown(currencyOf((await bookOf(db, caller.id)).pair?.currency_code), origin),
  )

  api.on('PUT', '/api/settings/currency', { body: currencyBody }, (call) =>
    api.once(call, async (change, tell) => {
      const { pair, partner } = await bookOf(change, call.caller.id)
      if (!pair) throw noPartner()
      const { currency_code } = call.body
      await change.updateTable('pair').set({ currency_code }).where('id', '=', pair.id).execute()
      // The caller's own phone too: it may never get this answer.
      for (const reader of [call.caller.id, partner?.id]) if (reader) await tell(reader, settingsChanged)
    }),
  )

  api.on('GET', '/api/settings/start-day', {}, async ({ caller }) => ({
    start_day: (await bookOf(db, caller.id)).pair?.start_day ?? 1,
  }))

  api.on('PUT', '/api/settings/start-day', { body: startDayBody }, (call) =>
    api.once(call, async (change, tell) => {
      const book = await bookOf(change, call.caller.id)
      const { pair, partner } = book
      if (!pair) throw noPartner()
      const { start_day } = call.body
      if (start_day === pair.start_day) return
      await change.updateTable('pair').set({ start_day }).where('id', '=', pair.id).execute()
      await keepPresentTargets(change, book, { ...book, pair: { ...pair, start_day } })
      // The caller's own phone too: it may never get this answer.
      await tell(call.caller.id, settingsChanged)
      if (!partner) return
      await notifyAnew(change, tell, {
        user_id: partner.id,
        kind: 'system',
        title: '每月起始日有变化',
        content: `${call.caller.nickname}把每月起始日改成了${start_day}日，账单、预算和报表都从这一天开始计算。`,
        route: '/home?tab=4',
      })
    }),
  )
}
