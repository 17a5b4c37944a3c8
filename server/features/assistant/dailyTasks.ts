import type { Change, Database } from '../../core/database'
import { today } from '../../core/moments'
import type { DailyTask } from '../../core/settingsFile/dailyTasks'
import type { OperatorSettings } from '../../core/settingsFile/SettingsFile'
import { bookRewards } from '../welfare/store'
import { goalOf } from './goals'

/** Somebody has done it, whether the goal asks for it or not. */
export async function completeDailyTask(
  change: Change,
  user_id: number,
  task: DailyTask['task'],
  day = today(),
): Promise<void> {
  await change
    .insertInto('daily_task')
    .values({ user_id, day, task })
    .onConflict((again) => again.doNothing())
    .execute()
}

/** What the person's goal asks for on a day, each with its `AssistantStatus`. Nothing without a goal. */
export async function dailyTasksFor(
  db: Database,
  { dailyTasks }: OperatorSettings,
  userId: number,
  day = today(),
) {
  const goal = await goalOf(db, userId)
  const tasks = dailyTasks[goal?.type ?? ''] ?? []
  const done = await db
    .selectFrom('daily_task')
    .select(['task', 'is_paid'])
    .where('user_id', '=', userId)
    .where('day', '=', day)
    .execute()
  return tasks.map(({ task, ...words }, index) => {
    const mark = done.find((one) => one.task === task)
    return { ...words, task_type: task, sort: index + 1, status: mark ? 1 + mark.is_paid : 0 }
  })
}

/** Pays what was done today of what is named, once. Whatever else is named is passed over. */
export async function payDailyTasks(
  change: Change,
  settings: OperatorSettings,
  user_id: number,
  named: string[],
): Promise<void> {
  const tasks = await dailyTasksFor(change, settings, user_id)
  const unpaid = tasks.filter(({ task_type, status }) => status === 1 && named.includes(task_type))
  await change
    .updateTable('daily_task')
    .set({ is_paid: 1 })
    .where('user_id', '=', user_id)
    .where('day', '=', today())
    .where(
      'task',
      'in',
      unpaid.map(({ task_type }) => task_type),
    )
    .execute()
  await bookRewards(
    change,
    unpaid.map(({ title, points }) => ({ user_id, kind: 'points', amount: points, title })),
  )
}
