import type { AssistantDailyTasks } from '../../../shared/dailyTasks'
import { formatPlaceholders } from '../../../shared/placeholders'
import { single } from '../../core/single'
import { apiPut } from '../../net/apiRequest'

const reports = single(() => ({ last: Promise.resolve() }))

/** What was done a moment ago may still be on its way to the server. */
export const dailyTasksReported = (): Promise<void> => reports().last

/** `isAsked` when somebody waits for it, and not only for the page that was opened. */
export async function completeAssistantDailyTask(
  task: AssistantDailyTasks,
  { isAsked = false } = {},
): Promise<void> {
  const path = formatPlaceholders('/api/assistant/daily_task/complete/%1', [task.value])
  const report = apiPut(path, {}, null, { isAsked })
  reports().last = Promise.all([reports().last, report]).then(() => {})
  await report
}
