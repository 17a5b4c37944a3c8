import { PlanWay, type WishItemModel, type WishItemPageModel } from '../../../../shared/records/plan'
import type { SavingsPlanForm } from '../SavingsPlanForm'

/** What costs about as much as each of the two saves in a period. */
export function itemsForAmount(
  { method, unit }: SavingsPlanForm,
  pages: readonly WishItemPageModel[],
): readonly WishItemModel[] {
  const share = unit / 2
  const page = pages.find(({ from, to, free }) =>
    method === PlanWay.free.value ? free : from <= share && share <= to,
  )
  return (page ?? pages.at(-1))?.list ?? []
}

/** The one before or after the chosen one, round and round. What isn't among them counts as the first. */
export function nextSavingItem(
  items: readonly WishItemModel[],
  chosen: WishItemModel,
  step: -1 | 1,
): WishItemModel | undefined {
  const position = items.findIndex(({ name }) => name === chosen.name)
  return items.at((Math.max(0, position) + step) % items.length)
}
