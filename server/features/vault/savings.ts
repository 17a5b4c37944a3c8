import { addDays, dayPattern, formatDate, monthsAfter, parseDate } from '../../../shared/dates'
import { monthsBetween } from '../../../shared/planPeriods'
import { VaultPlayWay } from '../../../shared/records/vault'
import type { Tell } from '../../core/Api'
import { bookOf } from '../../core/book'
import type { Change, Database } from '../../core/database'
import type { Due } from '../../core/everyMinute'
import { now } from '../../core/moments'
import type { Vault, VaultPlan } from '../../core/schema'
import { completeDailyTask } from '../assistant/dailyTasks'
import { push } from '../notice/push'
import { bookMovement, isWalletEmpty, savedBy, vaultChanged, yuan } from './store'

interface Saving {
  amount: number
  title: string
  at: string
  /** Where no person has done it. */
  plan?: VaultPlan
}

/** Money comes into a vault: both people hear of it. False when Alipay has none. */
export async function saveInto(change: Change, tell: Tell, vault: Vault, saving: Saving): Promise<boolean> {
  const { plan, ...movement } = saving
  if (await isWalletEmpty(change, vault.user_id)) return false
  await bookMovement(change, { ...movement, vault_id: vault.id, plan_id: plan?.id ?? null })
  await change
    .updateTable('vault_plan')
    .set({ missed: 0, missed_since: null })
    .where('vault_id', '=', vault.id)
    .execute()
  await completeDailyTask(change, vault.user_id, 'store', saving.at.slice(0, dayPattern.length))
  const amount = yuan(saving.amount)
  await vaultChanged(change, tell, vault, `已攒入${amount}`)

  const { partner } = await bookOf(change, vault.user_id)
  const owner = await change
    .selectFrom('user')
    .select('nickname')
    .where('id', '=', vault.user_id)
    .executeTakeFirst()
  const place = { route: '/vault/detail', extra: { id: vault.id } }
  await push(change, vault.user_id, plan ? 'vault_auto_store' : 'self_vault_store', {
    title: plan ? `「${plan.name}」自动攒入啦` : '攒入成功',
    text: `小金库「${vault.name}」攒入了${amount}`,
    ...place,
  })
  if (partner)
    await push(change, partner.id, 'ta_vault_store', {
      title: `${owner?.nickname || '搭子'}又攒钱啦`,
      text: `Ta的小金库「${vault.name}」攒入了${amount}`,
      ...place,
    })
  return true
}

/** Makes the savings that all plans owe up to this day, also for days on which no server ran. Done again it adds none. */
export async function saveByPlans({ db, now, one }: Due): Promise<void> {
  const today = now.slice(0, dayPattern.length)
  for (const { id } of await duePlans(db, today).execute())
    await one(`plan ${id}`, async (change, tell) => {
      const plan = await duePlans(change, today).where('id', '=', id).executeTakeFirst()
      if (plan) await saveByPlan(change, tell, plan, today)
    })
}

const duePlans = (db: Database, today: string) =>
  db.selectFrom('vault_plan').selectAll().where('ended_at', 'is', null).where('next_day', '<=', today)

/** A saving that fails doesn't count: the plan goes on until it has made all of them. */
export async function saveByPlan(change: Change, tell: Tell, plan: VaultPlan, today: string): Promise<void> {
  const vault = await change
    .selectFrom('vault')
    .selectAll()
    .where('id', '=', plan.vault_id)
    .executeTakeFirstOrThrow()
  let { times } = await savedBy(change, plan)
  let { next_day: day, missed, missed_since } = plan
  for (; day <= today && times !== plan.times; day = savingDayAfter(plan, day)) {
    const saving = { amount: plan.amount, title: `自动攒入 ${plan.name}`, at: day, plan }
    if (await saveInto(change, tell, vault, saving)) {
      times += 1
      missed = 0
      missed_since = null
    } else {
      missed += 1
      missed_since ??= day
    }
  }
  await change
    .updateTable('vault_plan')
    .set({ next_day: day, ended_at: times === plan.times ? now() : null, missed, missed_since })
    .where('id', '=', plan.id)
    .execute()
  // Who has the vault open loads it then, and with it the words.
  if (missed > 0) await vaultChanged(change, tell, vault, '')
}

/** What its owner reads until a saving works, or the plans are gone. */
export function problemOf(plans: VaultPlan[]): string | null {
  const failing = plans.filter(({ missed }) => missed > 0)
  const since = parseDate(failing.map((plan) => plan.missed_since ?? '').toSorted()[0] ?? '')
  if (!since) return null
  const names = failing.map(({ name }) => `「${name}」`).join('')
  const times = failing.reduce((sum, { missed }) => sum + missed, 0)
  const day = formatDate(since, 'M月d日')
  return `支付宝余额不足，${names}${times === 1 ? `${day}没有` : `从${day}起有${times}次没有`}自动攒入`
}

function savingDayAfter({ way, start_day }: VaultPlan, day: string): string {
  if (way === VaultPlayWay.month.value) return monthsAfter(start_day, monthsBetween(start_day, day))
  return addDays(day, way === VaultPlayWay.week.value ? 7 : 1)
}
