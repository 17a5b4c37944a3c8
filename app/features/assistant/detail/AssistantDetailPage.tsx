import type { ReactNode } from 'react'
import type { AssistantGoalStats, AssistantTaskModel } from '../../../../shared/records/assistant'
import { ShadowCard } from '../../../ui/buttons'
import { UnderlinedText } from '../../../ui/marks'
import mascot from '../../../ui/pictures/mascot.svg'
import { TapGuard } from '../../../ui/TapGuard'
import { TitledPageScaffold } from '../../../ui/TitledPageScaffold'
import { useObservable } from '../../../ui/useObservable'
import { AnimatedTaskList, listStyles } from './AnimatedTaskList'
import styles from './AssistantDetailPage.module.css'
import type { AssistantDetailViewModel } from './AssistantDetailViewModel'
import {
  AssistantTaskTile,
  CompactAssistantTaskTile,
  FlipTaskCard,
  type TileProps,
} from './AssistantTaskTile'
import { ExpenseRing } from './ExpenseRing'
import { GoalCounters, isAboutExpenses } from './GoalCounters'
import type { TaskList } from './TaskList'

export function AssistantDetailPage({ viewModel }: { viewModel: AssistantDetailViewModel }) {
  useObservable(viewModel)
  const center = viewModel.taskCenter.valueOrNull
  return (
    <TitledPageScaffold
      title="小助手"
      bodyTop={101}
      loadState={viewModel.loadState.value}
      onRetry={() => viewModel.reload()}
    >
      {center && (
        <>
          <GoalBlock goal={center.goal} />
          <TaskCards
            viewModel={viewModel}
            points={center.daily_tasks.points}
            cash={center.special_tasks.cash}
          />
        </>
      )}
    </TitledPageScaffold>
  )
}

function GoalBlock({ goal }: { goal: AssistantGoalStats }) {
  return (
    <section className={styles.goal} aria-label="我的目标">
      <p className={styles.bubble}>
        <span className="regular13_666666">我的目标</span>
        <strong className="medium14_333333">{goal.title}</strong>
      </p>
      <img className={styles.mascot} src={mascot} alt="" width={84} height={84} />
      {isAboutExpenses(goal) ? <ExpenseRing {...goal.target_progress} /> : <GoalCounters goal={goal} />}
    </section>
  )
}

function TaskCards({
  viewModel,
  points,
  cash,
}: {
  viewModel: AssistantDetailViewModel
  points: number
  cash: number
}) {
  const { dailyTasks, specialTasks, taskCardExperimentOn, taskFlipExperimentOn } = viewModel
  const Tile = taskCardExperimentOn && !taskFlipExperimentOn ? CompactAssistantTaskTile : AssistantTaskTile
  const rowsOf = (list: TaskList, Row: (props: TileProps) => ReactNode) => (task: AssistantTaskModel) => (
    <Row
      task={task}
      face={list.faceOf(task)}
      onTap={(isWithoutExpenses) => viewModel.onAssistantTaskTap(task, isWithoutExpenses)}
    />
  )
  return (
    <>
      {dailyTasks.tasks.value.length > 0 && (
        <TaskCard
          title="今日任务"
          balance={<strong className={styles.points}>积分：{points}</strong>}
          link="兑换"
          onLink={() => viewModel.exchangePoints()}
        >
          <AnimatedTaskList
            list={dailyTasks}
            style={taskFlipExperimentOn ? listStyles.lively : listStyles.calm}
          >
            {rowsOf(dailyTasks, taskFlipExperimentOn ? FlipTaskCard : Tile)}
          </AnimatedTaskList>
        </TaskCard>
      )}
      {(taskFlipExperimentOn || specialTasks.tasks.value.length > 0) && (
        <TaskCard
          title="福利任务"
          balance={<strong className="medium13_E8BC1B">金币：{Math.round(cash / 100)}</strong>}
          link="提现"
          onLink={() => viewModel.withdrawCoins()}
        >
          <AnimatedTaskList list={specialTasks} style={listStyles.calm}>
            {rowsOf(specialTasks, Tile)}
          </AnimatedTaskList>
        </TaskCard>
      )}
    </>
  )
}

interface TaskCardProps {
  title: string
  balance: ReactNode
  link: string
  onLink(): unknown
  children: ReactNode
}

function TaskCard({ title, balance, link, onLink, children }: TaskCardProps) {
  return (
    <section aria-label={title}>
      <ShadowCard className={styles.card}>
        <header>
          <h2 className="medium14_333333">{title}</h2>
          {balance}
          <TapGuard className={styles.link} onTap={onLink}>
            <UnderlinedText>{` ${link} > `}</UnderlinedText>
          </TapGuard>
        </header>
        {children}
      </ShadowCard>
    </section>
  )
}
