import { z } from 'zod'
import { AssistantDailyTasks } from '../../../shared/dailyTasks'
import { assistantGoals } from '../../../shared/records/assistant'

/** What the app reports, and what the server sees by itself. */
const task = z.strictObject({
  task: z.enum([...AssistantDailyTasks.members.map(({ value }) => value), 'comment', 'store']),
  title: z.string().min(1),
  /** May mark words with brackets. */
  remark: z.string().default(''),
  /** The back of its card. */
  feedback: z.string().min(1),
  points: z.int().min(0),
  /** Where it can be done. The app itself knows where to comment and to save. */
  route: z.string().default(''),
})
export type DailyTask = z.infer<typeof task>

/** The plan of a new goal promises so many. */
const tasksPerDay = 3
const tasks = z
  .array(task)
  .length(tasksPerDay)
  .refine((all) => new Set(all.map((one) => one.task)).size === tasksPerDay, 'each task once')

const areGoals = (byGoal: object) =>
  Object.keys(byGoal).every((name) => assistantGoals.some(({ value }) => value === name))

/** By goal: what the assistant asks for each day. */
export const dailyTasks = z.record(z.string(), tasks).refine(areGoals, 'only goals that there are')

const account: DailyTask = {
  task: 'account',
  title: '记一笔账',
  remark: '把今天的[收支]记下来',
  feedback: '今天的账记好啦，真棒！',
  points: 10,
  route: '/bill',
}
const store: DailyTask = {
  task: 'store',
  title: '往小金库攒一笔',
  remark: '一块钱也是[攒钱]',
  feedback: '离目标又近了一步~',
  points: 10,
  route: '',
}
const comment: DailyTask = {
  task: 'comment',
  title: '评论一笔账单',
  remark: '给账单留一句[悄悄话]',
  feedback: '这一天又多了一点回忆~',
  points: 5,
  route: '',
}
const lookAtSavings: DailyTask = {
  task: 'look_store_form',
  title: '看看攒钱日历',
  remark: '哪几天[攒了钱]，一眼就知道',
  feedback: '坚持的样子最好看~',
  points: 5,
  route: '/report/calendar?flowType=2',
}
const lookAtBudget: DailyTask = {
  task: 'look_target',
  title: '看看本月预算',
  remark: '还能花多少，[心里有数]',
  feedback: '心里有数，花钱不慌~',
  points: 5,
  route: '/bill/month_budget',
}
const lookAtReport: DailyTask = {
  task: 'look_form',
  title: '看看收支报表',
  remark: '钱都花在了[哪里]',
  feedback: '钱去了哪儿，你最清楚~',
  points: 5,
  route: '/report',
}
const lookAtBills: DailyTask = {
  task: 'look_flow',
  title: '翻翻账单流水',
  remark: '回看这个月的[每一笔]',
  feedback: '每一笔都是生活的痕迹~',
  points: 5,
  route: '/bill/transcation',
}

const placeWidget: DailyTask = {
  task: 'widget',
  title: '把小组件放上桌面',
  remark: '以后记账[点一下]就好',
  feedback: '桌面上也有小账本啦~',
  points: 5,
  route: '/mine/appwidget/detail',
}

export const shippedDailyTasks: z.infer<typeof dailyTasks> = {
  deposit: [account, store, lookAtSavings],
  plan_expense: [account, lookAtBudget, lookAtReport],
  get_reward: [account, lookAtBudget, lookAtReport],
  record_life: [account, comment, lookAtBills],
  form_habit: [account, lookAtBills, placeWidget],
  chat: [account, lookAtBills, lookAtReport],
}
