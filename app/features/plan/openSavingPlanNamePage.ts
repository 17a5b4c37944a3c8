import { appRouter } from '../../core/router'

/** Where a savings plan gets its name: a new one, or the one with that id. */
export function openSavingPlanNamePage(planId?: number): Promise<void> {
  return appRouter().push('/home/save_create/save_create_name', { planId })
}
