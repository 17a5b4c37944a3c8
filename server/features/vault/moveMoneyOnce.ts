import { formatDate, minutePattern } from '../../../shared/dates'
import { VaultPlayWay } from '../../../shared/records/vault'
import type { Api, Call, Tell } from '../../core/Api'
import type { Change, Database } from '../../core/database'
import type { ServerKeys } from '../../core/keys'
import { now } from '../../core/moments'
import { Refusal } from '../../core/Refusal'
import { requireRoom } from '../../core/requireRoom'
import type { Vault, VaultOperation } from '../../core/schema'
import { saveByPlan, saveInto } from './savings'
import { balanceOf, bookMovement, requireOwnVault, vaultChanged, yuan } from './store'

export interface PlanValues {
  name: string
  amount: number
  calendar_type: string
  plan_times: number
}

/** What somebody is sent to Alipay for. */
export type Operation =
  | { kind: 'open'; name: string; cover: string; plan: PlanValues }
  | { kind: 'plan'; plan: PlanValues }
  | { kind: 'store' | 'withdraw'; amount: number }
  | { kind: 'close' | 'details' }

/** As the app reads them. */
export const waiting = 1
const [refused, done] = [2, 3]

export const linkIsGone = '这个链接已失效'
const notEnough = '小金库里没有这么多钱哦~'

/**
 * A saving is made once, however often its call or its confirmation comes. The call moves nothing: it only asks in
 * Alipay, and repeated after a lost answer it gets the question that it has asked already. When that is confirmed,
 * `decide` moves the money. All else that Alipay does for a vault goes the same way.
 */
export async function askOnce(
  api: Api,
  call: Call<unknown, unknown>,
  vaultId: number | null,
  operation: Operation,
): Promise<{ id: number; jump_link: string }> {
  const userId = call.caller.id
  const id = await api.once(call, async (change) => {
    const vault = vaultId === null ? null : await requireOwnVault(change, userId, vaultId)
    const isTooMuch =
      vault && operation.kind === 'withdraw' && operation.amount > (await balanceOf(change, vault))
    if (isTooMuch) throw new Refusal(notEnough)
    await requireRoomFor(change, userId, operation)
    return (await askInAlipay(change, userId, vaultId, operation)).id
  })
  return { id, jump_link: `alipay://pocket?number=${numberOf(api.services.keys, id)}` }
}

/** Of one person; the partner's phone loads the vaults too. */
const [mostVaults, mostPlans] = [50, 200]

/** When it is asked for, and when it is confirmed: others may have been opened in between. */
async function requireRoomFor(change: Change, userId: number, { kind }: Operation): Promise<void> {
  const vaults = change.selectFrom('vault').where('user_id', '=', userId)
  if (kind === 'open') await requireRoom(vaults, mostVaults, '个小金库')
  const plans = change.selectFrom('vault_plan').where('vault_id', 'in', vaults.select('id'))
  if (kind === 'open' || kind === 'plan') await requireRoom(plans, mostPlans, '个攒钱计划')
}

/** A vault or plan that it makes will have its id. */
export function askInAlipay(
  change: Change,
  userId: number,
  vaultId: number | null,
  { kind, ...content }: Operation,
): Promise<VaultOperation> {
  return change
    .insertInto('vault_operation')
    .values({ user_id: userId, vault_id: vaultId, kind, content: JSON.stringify(content), at: now() })
    .returningAll()
    .executeTakeFirstOrThrow()
}

/** Leads to the operation, and can't be guessed. */
const numberOf = (keys: ServerKeys, id: number) => `${id}-${keys.hash(`vault operation ${id}`)}`

export async function operationOf(db: Database, keys: ServerKeys, number: string): Promise<VaultOperation> {
  const id = Number.parseInt(number, 10)
  const operation =
    number === numberOf(keys, id)
      ? await db.selectFrom('vault_operation').selectAll().where('id', '=', id).executeTakeFirst()
      : undefined
  if (!operation) throw new Refusal(linkIsGone)
  return operation
}

const contentOf = ({ kind, content }: VaultOperation): Operation => ({ kind, ...JSON.parse(content) })

const vaultOf = (db: Database, { vault_id }: VaultOperation): Promise<Vault | undefined> =>
  db.selectFrom('vault').selectAll().where('id', '=', vault_id).executeTakeFirst()

/** What Alipay asks the person. */
export async function questionOf(db: Database, operation: VaultOperation): Promise<string> {
  const asked = contentOf(operation)
  if (asked.kind === 'open') return `开通小荷包「${asked.name}」，并${planText(asked.plan)}`
  const vault = await vaultOf(db, operation)
  const pocket = `小荷包「${vault?.name ?? '已注销'}」`
  switch (asked.kind) {
    case 'plan':
      return `为${pocket}${planText(asked.plan)}`
    case 'store':
      return `向${pocket}转入${yuan(asked.amount)}`
    case 'withdraw':
      return `从${pocket}转出${yuan(asked.amount)}`
    case 'close':
      return `注销${pocket}，其中的${yuan(vault ? await balanceOf(db, vault) : 0)}退回余额`
    case 'details':
      return `${pocket}的全部明细`
  }
}

function planText({ amount, calendar_type, plan_times }: PlanValues): string {
  const way = VaultPlayWay.members.find(({ value }) => value === calendar_type)?.label ?? ''
  return `${way.replace('攒', '')}自动转入${yuan(amount)}，${plan_times === -1 ? '一直转入' : `共${plan_times}次`}`
}

/** Carries out what was asked for, once: what is decided already stays so. A refusal leaves it open. */
export async function decide(
  change: Change,
  tell: Tell,
  operation: VaultOperation,
  isConfirmed: boolean,
): Promise<void> {
  if (operation.status !== waiting) return
  if (isConfirmed) await carryOut(change, tell, operation)
  await settle(change, operation, isConfirmed ? done : refused, isConfirmed ? '' : '已在支付宝中取消')
}

const settle = (change: Change, { id }: VaultOperation, status: number, problem = '') =>
  change.updateTable('vault_operation').set({ status, problem }).where('id', '=', id).execute()

async function carryOut(change: Change, tell: Tell, operation: VaultOperation): Promise<void> {
  const asked = contentOf(operation)
  const { id, user_id } = operation
  await requireRoomFor(change, user_id, asked)
  if (asked.kind === 'open') {
    const { name, cover, plan } = asked
    const vault = await change
      .insertInto('vault')
      .values({ id, user_id, name, cover, touched_at: Date.now() })
      .returningAll()
      .executeTakeFirstOrThrow()
    await vaultChanged(change, tell, vault, '创建成功')
    return beginPlan(change, tell, id, id, plan)
  }
  const vault = await vaultOf(change, operation)
  if (!vault) throw new Refusal('这个小荷包已经注销了')
  const at = formatDate(new Date(), minutePattern)
  switch (asked.kind) {
    case 'plan':
      // The form says so itself.
      await vaultChanged(change, tell, vault, '')
      return beginPlan(change, tell, id, vault.id, asked.plan)
    case 'store':
      if (!(await saveInto(change, tell, vault, { amount: asked.amount, title: '手动攒入', at })))
        throw new Refusal('支付宝余额不足')
      return
    case 'withdraw':
      if (asked.amount > (await balanceOf(change, vault))) throw new Refusal(notEnough)
      await bookMovement(change, { vault_id: vault.id, amount: -asked.amount, title: '手动取出', at })
      return vaultChanged(change, tell, vault, `已取出${yuan(asked.amount)}`)
    case 'close':
      await change.deleteFrom('vault').where('id', '=', vault.id).execute()
      return vaultChanged(change, tell, vault, '')
  }
}

/** With the first saving at once. */
async function beginPlan(
  change: Change,
  tell: Tell,
  id: number,
  vault_id: number,
  { name, amount, calendar_type, plan_times }: PlanValues,
): Promise<void> {
  const today = formatDate(new Date())
  const days = { start_day: today, next_day: today }
  const plan = await change
    .insertInto('vault_plan')
    .values({ id, vault_id, name, amount, way: calendar_type, times: plan_times, ...days })
    .returningAll()
    .executeTakeFirstOrThrow()
  await saveByPlan(change, tell, plan, today)
}
