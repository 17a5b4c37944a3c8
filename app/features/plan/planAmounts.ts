import { SaveType } from '../../../shared/records/plan'

/** An amount over a number of periods as it was typed; one that can't be read counts as 1. */
export function amountPerEnteredPeriod(type: SaveType, amount: number | null, count: string): number | null {
  if (amount === null || count === '' || type === SaveType.unknown) return null
  return amount / (Number.parseInt(count, 10) || 1)
}

/** What both save in a year when each puts the first amount more aside with every period. */
export function incrementPlanTotal({ periodsPerYear }: SaveType, first: number | null): number | null {
  return first === null ? null : first * periodsPerYear * (periodsPerYear + 1)
}
