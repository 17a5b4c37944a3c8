import type { PlanCoverModel } from '../../../shared/records/plan'
import type { ObservableList } from '../../core/ObservableList'
import { appRouter } from '../../core/router'
import { briefWait, runWithDelayedLoading } from '../../ui/loading'
import { showToast } from '../../ui/toast'
import { loadPlanCovers } from './loadPlanCovers'

/**
 * The address of another cover or of a photo, for wishes, their plans and vaults; nothing when the present one stays. A
 * plan without a wish has only the covers, in `showPlanCoverPicker`.
 */
export async function pickCoverOrPhoto(
  covers: ObservableList<PlanCoverModel>,
  present: string,
  /** Also without any cover: a photo can still be picked. */
  { opensEmpty = false } = {},
): Promise<string | undefined> {
  // The page may have opened without the server.
  await runWithDelayedLoading(briefWait, () => loadPlanCovers(covers))
  if (covers.length === 0 && !opensEmpty) return void showToast('暂时只有一个封面呢')
  const selectIndex = covers.indexWhere(({ url }) => url === present)
  const extra = { covers: covers.items, selectIndex }
  return (await appRouter().push<string>('/home/wish_create/wish_create_cover', extra)) || undefined
}
