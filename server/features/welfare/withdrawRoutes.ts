import { sql } from 'kysely'
import { z } from 'zod'
import { maskNickname } from '../../../shared/records/user'
import type { Api } from '../../core/Api'
import type { Database } from '../../core/database'
import { Refusal } from '../../core/Refusal'
import type { OutsideCompanies } from '../account/OutsideCompanies'
import { bindAccount, bindingRequest, boundAccount, releaseAccount, requireOnlyPayee } from './accountBinding'
import { balancesOf, bookRewards, notEnough } from './store'

const wrongAmount = '请选择提现金额'
const withdrawal = z.object({ amount: z.int(wrongAmount) })
const authorisation = z.object({ auth_code: z.string() })

const casesShown = 10

/** The last withdrawals of others. */
async function latestWithdrawals(db: Database, userId: number) {
  const withdrawals = await db
    .selectFrom('reward')
    .innerJoin('user', 'user.id', 'reward.user_id')
    .select(['nickname', 'amount'])
    .where(sql<boolean>`kind = 'cash' and amount < 0`)
    .where('user_id', '<>', userId)
    .orderBy('reward.id', 'desc')
    .limit(casesShown)
    .execute()
  return withdrawals.map(({ nickname, amount }) => ({
    avatar: '',
    nickname: maskNickname(nickname),
    content: `成功提现${(-amount / 100).toFixed(2)}元`,
  }))
}

const masked = (account: string) => account.replace(/^(.{3}).*(.{4})$/, '$1****$2')

/** Cash leaves for an account of the payment app. */
export function withdrawRoutes(api: Api, companies: OutsideCompanies): void {
  const { db, keys, settingsFile } = api.services

  api.on('GET', '/api/reward/withdraw/choices', {}, async ({ caller }) => ({
    choices: settingsFile.read().withdrawChoices,
    cases: await latestWithdrawals(db, caller.id),
  }))

  api.on('POST', '/api/reward/withdraw', { body: withdrawal }, (call) =>
    api.once<true>(call, async (change, _tell, isBooked) => {
      const [user_id, { amount }] = [call.caller.id, call.body]
      const isOffered = settingsFile.read().withdrawChoices.some((choice) => choice.amount === amount)
      // What has left can't be corrected by another amount.
      if (!isOffered || isBooked) throw new Refusal(wrongAmount)
      const account = await boundAccount(change, user_id)
      if (!account) throw new Refusal('请先绑定支付宝账号')
      const cash = amount < 0 ? (await balancesOf(change, user_id)).cash : amount
      if (cash === 0) throw new Refusal(notEnough.cash)
      await requireOnlyPayee(change, user_id, keys.hash(account))
      await bookRewards(change, [{ user_id, kind: 'cash', amount: -cash, title: '提现到支付宝' }])
      return true
    }),
  )

  api.on('GET', '/api/reward/auth', {}, async ({ caller }) => ({
    alipay_phone_number: masked((await boundAccount(db, caller.id)) ?? ''),
  }))

  api.on('GET', '/api/reward/auth/alipay', {}, async ({ caller }) => ({
    jump_link: bindingRequest(keys, caller.id),
  }))

  api.on('POST', '/api/reward/auth/alipay', { body: authorisation }, (call) =>
    api.once(call, async (change) => {
      const person = companies.personOf('alipay', call.body.auth_code, call.caller.id)
      if (!person) throw new Refusal('授权已失效，请重新授权')
      await bindAccount(change, call.caller.id, person.subject)
    }),
  )

  api.on('DELETE', '/api/reward/auth/alipay', {}, (call) =>
    api.once(call, (change) => releaseAccount(change, call.caller.id)),
  )
}
