import { z } from 'zod'
import { TMMessageBodyType } from '../../../shared/records/message'
import type { Api } from '../../core/Api'
import { hasAttemptsLeft, recordAttempt } from '../../core/attempts'
import { bookOf } from '../../core/book'
import { Refusal } from '../../core/Refusal'
import type { User } from '../../core/schema'
import { createPair } from './pairStore'

const faceOf = ({ avatar, gender, nickname }: User) => ({ avatar, gender, nickname })

export function matchRoutes(api: Api): void {
  const { db } = api.services

  /** Somebody whom the caller may match with. */
  async function ownerOf(code: string, caller: User): Promise<User> {
    if (!(await hasAttemptsLeft(db, 'wrong-match-code', String(caller.id)))) {
      throw new Refusal('匹配码错误次数过多，请10分钟后再试')
    }
    if (code === caller.match_code) throw new Refusal('不能和自己匹配哦~')
    const owner = await db.selectFrom('user').selectAll().where('match_code', '=', code).executeTakeFirst()
    if (!owner) {
      await recordAttempt(db, 'wrong-match-code', String(caller.id))
      throw new Refusal('匹配码不存在，请检查后重试')
    }
    if ((await bookOf(db, caller.id)).pair) throw new Refusal('你已经有搭子啦~')
    if ((await bookOf(db, owner.id)).pair) throw new Refusal('对方已经有搭子啦~')
    return owner
  }

  api.on('GET', '/api/match/code', {}, async ({ caller }) => ({ code: caller.match_code }))

  api.on('GET', '/api/user/profile/:code{[0-9]+}', {}, async ({ caller, param }) =>
    faceOf(await ownerOf(param('code'), caller)),
  )

  const match = z.object({ code: z.string('请输入匹配码').min(1, '请输入匹配码') })
  api.on('POST', '/api/match', { body: match }, async ({ caller, body }) => {
    const partner = await ownerOf(body.code, caller)
    await api.change(async (change, tell) => {
      await createPair(change, caller.id, partner.id)
      await tell(partner.id, { type: TMMessageBodyType.match, data: { matched: true }, more: faceOf(caller) })
    })
    return null
  })

  api.on('GET', '/api/settings/currency', {}, async ({ caller }) => {
    const { pair } = await bookOf(db, caller.id)
    if (!pair) return { national_flag: '', currency_code: '人民币（CNY）', currency_symbol: '¥' }
    const { national_flag, currency_code, currency_symbol } = pair
    return { national_flag, currency_code, currency_symbol }
  })

  api.on('GET', '/api/settings/start-day', {}, async ({ caller }) => ({
    start_day: (await bookOf(db, caller.id)).pair?.start_day ?? 1,
  }))
}
