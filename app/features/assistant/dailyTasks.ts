import { enumeration, type MemberOf } from '../../../shared/enumeration'
import { formatPlaceholders } from '../../../shared/placeholders'
import { apiPut } from '../../net/apiRequest'

/** What the butler asks people to do each day. */
export const AssistantDailyTasks = enumeration('AssistantDailyTasks', {
  lookForm: { value: 'look_form' },
  lookVault: { value: 'look_vault' },
  lookStoreForm: { value: 'look_store_form' },
  createVaultPlan: { value: 'create_vault_plan' },
  lookTarget: { value: 'look_target' },
  widget: { value: 'widget' },
  lookFlow: { value: 'look_flow' },
  account: { value: 'account' },
})
export type AssistantDailyTasks = MemberOf<typeof AssistantDailyTasks>

export async function completeAssistantDailyTask(task: AssistantDailyTasks): Promise<void> {
  await apiPut(formatPlaceholders('/api/assistant/daily_task/complete/%1', [task.value]), {})
}
