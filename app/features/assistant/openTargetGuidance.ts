import type { BaseViewModel } from '../../core/BaseViewModel'
import { appRouter } from '../../core/router'

/** The guide takes the place of the page that asked. False when that isn't on top any more, and stays. */
export const openTargetGuidance = (page: BaseViewModel): Promise<boolean> =>
  appRouter().replacePageOf(page, '/assistant_target_guidance')
