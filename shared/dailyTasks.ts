import { enumeration, type MemberOf } from './enumeration'

/** What the assistant asks people to do each day, and the app reports. */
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
