import { z } from 'zod'
import { AssistantDailyTasks } from '../../../shared/dailyTasks'
import { AssistantGoalType, guideGoalText } from '../../../shared/records/assistant'
import type { Api } from '../../core/Api'
import { bookOf } from '../../core/book'
import { monthQuery } from '../../core/dateQueries'
import { Refusal } from '../../core/Refusal'
import { balancesOf } from '../welfare/store'
import { completeDailyTask, dailyTasksFor, payDailyTasks } from './dailyTasks'
import { goalFigures } from './figures'
import { goalBody, goalOf, saveGoal } from './goals'
import { specialTasksFor } from './specialTasks'

/** The guide doesn't offer it, and has no words for it. */
const chatGoal = '每天聊聊天'
const wrongTasks = '任务不正确'
const finishedTasks = z.object({ tasks: z.array(z.string(wrongTasks), wrongTasks) })

export function assistantRoutes(api: Api): void {
  const { db, settingsFile } = api.services

  api.on('POST', '/api/assistant/goal', { body: goalBody }, (call) =>
    api.once(call, (change) => saveGoal(change, call.caller.id, call.body)),
  )

  api.on('GET', '/api/assistant/exists', {}, async ({ caller }) => ({
    exists: (await goalOf(db, caller.id)) !== undefined,
  }))

  /** The goal with its figures, and what can be done for it today. */
  api.on('GET', '/api/assistant', { query: monthQuery }, async ({ caller, query }) => {
    const goal = await goalOf(db, caller.id)
    const { points, coins: cash } = await balancesOf(db, caller.id)
    if (!goal)
      return { goal: { goal_type: '' }, daily_tasks: { list: [], points }, special_tasks: { list: [], cash } }
    const settings = settingsFile.read()
    const type = AssistantGoalType.members.find(({ value }) => value === goal.type) ?? null
    return {
      goal: {
        goal_type: goal.type,
        title: type === AssistantGoalType.chat ? chatGoal : guideGoalText(type),
        ...(await goalFigures(db, await bookOf(db, caller.id), query)),
      },
      daily_tasks: { list: await dailyTasksFor(db, settings, caller.id), points },
      special_tasks: { list: await specialTasksFor(db, settings, caller.id), cash },
    }
  })

  api.on('PUT', '/api/assistant/daily_task/complete/:task', {}, (call) => {
    const task = AssistantDailyTasks.members.find(({ value }) => value === call.param('task'))
    if (!task) throw new Refusal('任务不存在')
    return api.once(call, (change) => completeDailyTask(change, call.caller.id, task.value))
  })

  api.on('POST', '/api/assistant/daily_task/receive', { body: finishedTasks }, (call) =>
    api.once(call, (change) => payDailyTasks(change, settingsFile.read(), call.caller.id, call.body.tasks)),
  )
}
