import type { BaseViewModel } from '../../core/BaseViewModel'
import { appRouter } from '../../core/router'
import { overlayService } from '../../ui/overlay'

/** The guide takes the place of the page that asked. False when that isn't under the eyes any more, and stays. */
export async function openTargetGuidance(page: BaseViewModel): Promise<boolean> {
  // Somebody may be typing in it.
  const hasDialog = overlayService()
    .getSnapshot()
    .some(({ isNotice }) => !isNotice)
  return !hasDialog && appRouter().replacePageOf(page, '/assistant_target_guidance')
}
