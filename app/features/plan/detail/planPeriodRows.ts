import { planPeriods } from '../../../../shared/planPeriods'
import type { PlanDepositModel, SavingsPlanDetail } from '../../../../shared/records/plan'

/** What a period asks of each of the two, and whether they have saved it. */
export interface PlanPeriodRow {
  self: PlanDepositModel
  partner: PlanDepositModel
}

export function buildPeriodRows({ plan, self, other }: SavingsPlanDetail): PlanPeriodRow[] {
  if (!plan) return []
  const [own, partners] = [self, other].map((deposits) => new Map(deposits.map((one) => [one.date, one])))
  const { self_url, other_url } = plan.wish_item
  return planPeriods(plan).map(({ day, amount }) => {
    const open = { id: null, amount, date: day, from: null, created_at: null }
    const sideOf = (picture: string, deposit?: PlanDepositModel) => ({
      ...open,
      ...deposit,
      done: deposit !== undefined,
      picture,
    })
    return { self: sideOf(self_url, own?.get(day)), partner: sideOf(other_url, partners?.get(day)) }
  })
}

interface SavedSide {
  side: 'self' | 'other'
  id: number | null
  /** None once it was taken back. */
  deposit?: PlanDepositModel
  completed?: boolean
}

/** The plan as the server will show it, now that one of the two has put something aside or taken it back. */
export function withDeposit(
  detail: SavingsPlanDetail,
  { side, id, deposit, completed = false }: SavedSide,
): SavingsPlanDetail {
  // It may have come already.
  const others = detail[side].filter((one) => one.id !== id)
  const { plan, ...saved } = { ...detail, [side]: deposit ? [...others, { ...deposit, id }] : others }
  const current = [...saved.self, ...saved.other].reduce((sum, { amount }) => sum + (amount ?? 0), 0)
  return { ...saved, plan: plan && { ...plan, current, completed } }
}

/** The period that asks for money now: the newest one that has begun. */
export function presentPeriodOf(rows: readonly PlanPeriodRow[], today: string): number {
  return rows.findLastIndex(({ self }) => (self.date ?? '') <= today)
}
