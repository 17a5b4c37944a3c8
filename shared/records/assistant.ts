import { enumeration, type MemberOf } from '../enumeration'
import { readJsonInt, readJsonString } from '../json'
import { type Field, lenient, listOf, objectOf, partOf, record, required, type ValueOf } from '../record'

// Amounts are cents.

/** What somebody wants to reach with the assistant. */
export const AssistantGoalType = enumeration('AssistantGoalType', {
  deposit: { value: 'deposit', text: '努力攒下一笔钱' },
  planExpense: { value: 'plan_expense', text: '合理安排消费计划' },
  recordLife: { value: 'record_life', text: '记录有趣的生活' },
  getReward: { value: 'get_reward', text: '合理安排消费计划' },
  formHabit: { value: 'form_habit', text: '养成记账的习惯' },
  chat: { value: 'chat', text: '' },
  none: { value: 'none', text: '' },
  /** Of a server that is newer than this app. */
  unsupported: { value: 'unsupported', text: '' },
})
export type AssistantGoalType = MemberOf<typeof AssistantGoalType>

const { none, unsupported } = AssistantGoalType
/** Those that somebody can have. */
export const assistantGoals = AssistantGoalType.members.filter(
  (goal) => goal !== none && goal !== unsupported,
)

export const guideGoalText = (goal: AssistantGoalType | null): string => goal?.text ?? ''

/** Their positions are what the server sends. */
export const AssistantStatus = enumeration('AssistantStatus', {
  uncompleted: {},
  /** Done, and its reward waits. */
  completed: {},
  received: {},
})
export type AssistantStatus = MemberOf<typeof AssistantStatus>

export const AssistantTaskType = enumeration('AssistantTaskType', { daily: {}, special: {} })
export type AssistantTaskType = MemberOf<typeof AssistantTaskType>

const goalType: Field<AssistantGoalType> = {
  read(json, key) {
    const value = readJsonString(json, key)
    return value === '' ? none : (assistantGoals.find((goal) => goal.value === value) ?? unsupported)
  },
  write: (goal) => (goal === none ? '' : goal.value),
}

const status: Field<AssistantStatus> = {
  read: (json, key) => AssistantStatus.members[readJsonInt(json, key)] ?? AssistantStatus.uncompleted,
  write: ({ position }) => position,
}

const taskType: Field<string> = {
  read: (json, key) => readJsonString(json, key) || readJsonString(json, 'type'),
  write: (type) => type,
}

/** What only the page knows. */
const local = <Value>(read: Field<Value>['read']): Field<Value> => ({ read, write: () => undefined })

const taskOf = (kind: AssistantTaskType) =>
  record({
    id: lenient.int,
    /** The page on which it can be done. */
    route: lenient.text,
    title: lenient.text,
    task_type: taskType,
    /** May mark words with brackets. */
    remark: lenient.text,
    /** The back of its card. */
    feedback: lenient.text,
    status,
    sort: lenient.int,
    points: lenient.int,
    /** How often a special task was done, and how often it can be. */
    current: lenient.int,
    target: lenient.int,
    tag: lenient.text,
    sub_title: lenient.text,
    kind: local(() => kind),
    shownAsReceived: local((json) => status.read(json, 'status') === AssistantStatus.received),
    revealPending: local(() => false),
  })
const dailyTask = taskOf(AssistantTaskType.daily)
const specialTask = taskOf(AssistantTaskType.special)
export type AssistantTaskModel = ValueOf<typeof dailyTask>

export const TypeExpenseItem = record({
  /** Six hexadecimal digits without "#". */
  color: lenient.text,
  expense: lenient.int,
  amount_type_name: lenient.text,
})
export type TypeExpenseItem = ValueOf<typeof TypeExpenseItem>

const expenses = listOf(TypeExpenseItem)
const largestFirst: typeof expenses = {
  read: (json, key) => expenses.read(json, key).toSorted((one, other) => other.expense - one.expense),
  write: expenses.write,
}

/** What the month has cost, beside its budget. */
export const ExpenseTarget = record({
  total_expense: lenient.int,
  total_target: lenient.int,
  type_expense_list: largestFirst,
})
export type ExpenseTarget = ValueOf<typeof ExpenseTarget>

/** A goal with what was done for it. */
export const AssistantGoalStats = record({
  consecutive_chat_days: lenient.int,
  monthly_deposit: lenient.int,
  title: lenient.text,
  total_account: lenient.int,
  total_account_days: lenient.int,
  total_chat_days: lenient.int,
  total_deposit: lenient.int,
  total_images: lenient.int,
  total_remark: lenient.int,
  target_progress: partOf(ExpenseTarget),
  goal_type: goalType,
})
export type AssistantGoalStats = ValueOf<typeof AssistantGoalStats>

/** All that the assistant page shows. Without a goal it is refused. */
export const AssistantTaskCenter = record({
  goal: required(objectOf(AssistantGoalStats)),
  daily_tasks: partOf(record({ list: listOf(dailyTask), points: lenient.int })),
  /** `cash` is the balance in coins, in hundredths. */
  special_tasks: partOf(record({ list: listOf(specialTask), cash: lenient.int })),
})
export type AssistantTaskCenter = ValueOf<typeof AssistantTaskCenter>
