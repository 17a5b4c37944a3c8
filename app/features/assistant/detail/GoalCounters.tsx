import { type AssistantGoalStats, AssistantGoalType } from '../../../../shared/records/assistant'
import { formatAmountWithWan } from '../../../core/amounts'
import styles from './AssistantDetailPage.module.css'

type Counters = (goal: AssistantGoalStats) => [label: string, value: string | number][]

const unknown = '不支持的类型'
const counters: Partial<Record<string, Counters>> = {
  none: () => [
    ['', ''],
    ['', ''],
  ],
  deposit: ({ monthly_deposit, total_deposit }) => [
    ['本月攒入金额', formatAmountWithWan(monthly_deposit)],
    ['累计攒入金额', formatAmountWithWan(total_deposit)],
  ],
  recordLife: ({ total_images, total_remark }) => [
    ['累计上传照片数', total_images],
    ['累计备注数', total_remark],
  ],
  formHabit: ({ total_account, total_account_days }) => [
    ['累计记账笔数', total_account],
    ['累计账单天数', total_account_days],
  ],
  chat: ({ consecutive_chat_days, total_chat_days }) => [
    ['连续畅聊天数', consecutive_chat_days],
    ['累计畅聊天数', total_chat_days],
  ],
}

export const isAboutExpenses = ({ goal_type }: AssistantGoalStats) =>
  goal_type === AssistantGoalType.planExpense || goal_type === AssistantGoalType.getReward

/** What was done for a goal, in two figures. */
export function GoalCounters({ goal }: { goal: AssistantGoalStats }) {
  const shown = counters[goal.goal_type.name]?.(goal) ?? [
    [unknown, unknown],
    [unknown, unknown],
  ]
  return (
    <div className={styles.counters}>
      <dl>
        {shown.map(([label, value], index) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: always two, in this order
          <div key={index}>
            <dt className="regular14_666666">{label}</dt>
            <dd className="figure">{value}</dd>
          </div>
        ))}
      </dl>
    </div>
  )
}
