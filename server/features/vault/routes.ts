import { z } from 'zod'
import { VaultPermission, VaultPlayWay } from '../../../shared/records/vault'
import type { Api } from '../../core/Api'
import { shownAddress } from '../../core/addresses'
import { bookOf } from '../../core/book'
import type { Database } from '../../core/database'
import { Refusal } from '../../core/Refusal'
import type { VaultOperation, VaultPlan } from '../../core/schema'
import { withoutUnseen } from '../account/rules'
import { lightPictures } from '../file/lightPictures'
import { storedCover } from '../plan/covers'
import { coverAddress } from '../plan/rules'
import { askOnce, type PlanValues } from './moveMoneyOnce'
import { problemOf } from './savings'
import { plansOf, requireOwnVault, savedBy, vaultChanged, vaultsOf } from './store'

const mostAtOnce = 2_000_000
const longestPlan = 10_000

const name = z.string().overwrite(withoutUnseen).trim().min(1, '请填写名称').max(50, '名称过长')
const cover = coverAddress.unwrap()
const amount = z.int('金额不正确').min(1, '金额要大于0').max(mostAtOnce, '单次金额最多2万元')
const plan = z.object({
  name,
  amount,
  calendar_type: z.enum(VaultPlayWay.members.map(({ value }) => value)),
  plan_type: z.literal(1),
  plan_times: z
    .int()
    .max(longestPlan)
    .refine((times) => times === -1 || times > 0),
})
const newVault = z.object({
  name,
  cover,
  vault_type: z.literal(VaultPermission.personal.number),
  fund_plan: plan,
})
const movement = z.object({ vault_id: z.int(), amount })

const recordsShown = 5

/** Which operation a status is asked of: for a closing the latest try, known by the vault. */
const statusQueries: [path: string, kind: VaultOperation['kind'], by: 'id' | 'vault_id'][] = [
  ['vault/create', 'open', 'id'],
  ['plan/create', 'plan', 'id'],
  ['vault/delete', 'close', 'vault_id'],
]

export function vaultRoutes(api: Api): void {
  const { db } = api.services
  const light = lightPictures(api.services)

  api.on('GET', '/api/vaults', {}, async ({ caller, origin }) => {
    const { partner } = await bookOf(db, caller.id)
    const vaults = await vaultsOf(db, partner ? [caller.id, partner.id] : [caller.id])
      .orderBy('id')
      .execute()
    const own = vaults.filter(({ user_id }) => user_id === caller.id)
    const others = vaults.filter(({ user_id }) => user_id !== caller.id)
    const latest = own.toSorted((one, other) => other.touched_at - one.touched_at)[0]
    return {
      list: [...own, ...others].map(({ id, name, cover, balance, user_id }) => ({
        id,
        name,
        cover: shownAddress(cover, origin),
        balance,
        user_id,
      })),
      latest_id: latest?.id ?? 0,
      latest_finished_plan: await latestFinishedPlan(db, caller.id),
    }
  })

  api.on('GET', '/api/vault/:id{[0-9]+}', {}, async ({ caller, param, origin }) => {
    const vault = await requireVaultToSee(db, caller.id, Number(param('id')))
    const plans = await plansOf(db, vault.id)
    return {
      id: vault.id,
      name: vault.name,
      cover: shownAddress(vault.cover, origin),
      balance: vault.balance,
      user_id: vault.user_id,
      error_msg: vault.user_id === caller.id ? problemOf(plans) : null,
      plan_list: await Promise.all(plans.map((plan) => shownPlan(db, plan, vault.user_id))),
    }
  })

  /** The partner gets none. */
  api.on('GET', '/api/vault/:id{[0-9]+}/records', {}, async ({ caller, param }) => {
    const vault = await requireVaultToSee(db, caller.id, Number(param('id')))
    if (vault.user_id !== caller.id) return { list: [] }
    const records = await db
      .selectFrom('vault_record')
      .select(['amount', 'at as date', 'title'])
      .where('vault_id', '=', vault.id)
      .orderBy('id', 'desc')
      .limit(recordsShown)
      .execute()
    return { list: records }
  })

  api.on('POST', '/api/vault', { body: newVault }, (call) => {
    const { name, cover, fund_plan } = call.body
    return askOnce(api, call, null, {
      kind: 'open',
      name,
      cover: storedCover(cover, light(call)),
      plan: planValues(fund_plan),
    })
  })

  api.on('PUT', '/api/vault/:id{[0-9]+}', { body: z.object({ name, cover }) }, (call) =>
    api.once(call, async (change, tell) => {
      const vault = await requireOwnVault(change, call.caller.id, Number(call.param('id')))
      const cover = storedCover(call.body.cover, light(call), vault.cover)
      const values = { name: call.body.name, cover }
      await change.updateTable('vault').set(values).where('id', '=', vault.id).execute()
      await vaultChanged(change, tell, vault, '小金库更新成功')
      return {}
    }),
  )

  api.on('DELETE', '/api/vault/:id{[0-9]+}', {}, (call) =>
    askOnce(api, call, Number(call.param('id')), { kind: 'close' }),
  )

  for (const kind of ['store', 'withdraw'] as const)
    api.on('POST', `/api/vault/${kind}`, { body: movement }, (call) =>
      askOnce(api, call, call.body.vault_id, { kind, amount: call.body.amount }),
    )

  api.on('GET', '/api/vault/detail/:id{[0-9]+}', {}, (call) =>
    askOnce(api, call, Number(call.param('id')), { kind: 'details' }),
  )

  api.on('POST', '/api/vault/plan', { body: plan.extend({ vault_id: z.int() }) }, (call) =>
    askOnce(api, call, call.body.vault_id, { kind: 'plan', plan: planValues(call.body) }),
  )

  api.on('DELETE', '/api/vault/plan/:id{[0-9]+}', {}, (call) =>
    api.once(call, async (change, tell) => {
      const id = Number(call.param('id'))
      const plan = await change
        .selectFrom('vault_plan')
        .select('vault_id')
        .where('id', '=', id)
        .executeTakeFirst()
      if (!plan) throw new Refusal('这个攒钱计划已经删除了', 404)
      const vault = await requireOwnVault(change, call.caller.id, plan.vault_id)
      await change.deleteFrom('vault_plan').where('id', '=', id).execute()
      await vaultChanged(change, tell, vault, '删除成功')
      return {}
    }),
  )

  /** Its card was answered; earlier ones don't come up again either. */
  api.on('DELETE', '/api/vault/plan/latest', {}, (call) =>
    api.once(call, async (change) => {
      await change
        .updateTable('vault_plan')
        .set({ is_announced: 1 })
        .where('ended_at', 'is not', null)
        .where('vault_id', 'in', vaultsOwnedBy(change, call.caller.id))
        .execute()
      return {}
    }),
  )

  for (const [path, kind, by] of statusQueries)
    api.on('GET', `/api/status/${path}/:id{[0-9]+}`, {}, async ({ caller, param }) => {
      const operation = await db
        .selectFrom('vault_operation')
        .select(['user_id', 'status', 'problem'])
        .where('kind', '=', kind)
        .where(by, '=', Number(param('id')))
        .orderBy('id', 'desc')
        .limit(1)
        .executeTakeFirst()
      if (operation?.user_id !== caller.id) throw new Refusal('没有找到这次操作')
      return { status: operation.status, error_msg: operation.problem }
    })
}

const planValues = ({ name, amount, calendar_type, plan_times }: PlanValues): PlanValues => ({
  name,
  amount,
  calendar_type,
  plan_times,
})

/** One's own or the partner's. One that is gone is refused without words: its page may still be open. */
async function requireVaultToSee(db: Database, userId: number, id: number) {
  const vault = await db.selectFrom('vault').select('user_id').where('id', '=', id).executeTakeFirst()
  if (!vault) throw new Refusal('', 404)
  const { partner } = await bookOf(db, userId)
  if (vault.user_id !== userId && vault.user_id !== partner?.id)
    throw new Refusal('只能查看自己和搭子的小金库哦~')
  return vaultsOf(db, [vault.user_id]).where('id', '=', id).executeTakeFirstOrThrow()
}

const vaultsOwnedBy = (db: Database, userId: number) =>
  db.selectFrom('vault').select('id').where('user_id', '=', userId)

/** As the app wants it: whole, or it refuses the vault. */
async function shownPlan(db: Database, plan: VaultPlan, user_id: number) {
  return {
    id: plan.id,
    name: plan.name,
    amount: plan.amount,
    calendar_type: plan.way,
    current: (await savedBy(db, plan)).amount,
    plan_status: plan.ended_at ? 2 : 1,
    plan_times: plan.times,
    plan_type: 1,
    user_id,
  }
}

async function latestFinishedPlan(db: Database, userId: number) {
  const plan = await db
    .selectFrom('vault_plan')
    .selectAll()
    .where('vault_id', 'in', vaultsOwnedBy(db, userId))
    .where('ended_at', 'is not', null)
    .where('is_announced', '=', 0)
    .orderBy('ended_at', 'desc')
    .orderBy('id', 'desc')
    .executeTakeFirst()
  return plan ? { plan: await shownPlan(db, plan, userId), vault_id: plan.vault_id } : null
}
