import { showToast } from '../../ui/toast'

interface Booked {
  asset_id: number | null
  asset_name: string | null
}

/** Whoever deletes an account elsewhere may still have it chosen here: then it was saved without one. */
export function tellOfLostAccount(chosen: Booked, saved: Booked | null): boolean {
  const isLost = Boolean(chosen.asset_id && saved && !saved.asset_id && !saved.asset_name)
  if (isLost) showToast('所选资产账户已删除，未关联账户')
  return isLost
}
