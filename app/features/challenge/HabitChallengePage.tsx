import { CheckInTaskStatus } from '../../../shared/records/challenge'
import { RoundBackButton, ShadowCard } from '../../ui/buttons'
import { classes } from '../../ui/classes'
import question from '../../ui/icons/question.svg'
import { LayoutStyle } from '../../ui/LayoutStyle'
import { LoadStatePageScaffold } from '../../ui/LoadStatePageScaffold'
import { openContactUsPage } from '../../ui/openContactUsPage'
import { TapGuard } from '../../ui/TapGuard'
import { useObservable } from '../../ui/useObservable'
import { CheckInNotifyGuide } from '../notice/prompts/notifyGuides'
import { CheckInTable } from './CheckInTable'
import styles from './HabitChallengePage.module.css'
import type { HabitChallengeViewModel } from './HabitChallengeViewModel'

interface Props {
  viewModel: HabitChallengeViewModel
}

export function HabitChallengePage({ viewModel }: Props) {
  useObservable(viewModel)
  const rules = (
    <div className={styles.rules}>
      <RoundBackButton label="挑战规则" icon={question} onTap={() => viewModel.showChallengeRules()} />
    </div>
  )
  return (
    <LoadStatePageScaffold
      title="习惯养成挑战"
      layout={LayoutStyle.fromTop}
      background="linear-gradient(#ddf2d6, #fafafa 30%)"
      actions={rules}
      loadState={viewModel.follower.loadState.value}
      onRetry={() => viewModel.loadHabitChallenge({ isAsked: true })}
    >
      <div className={styles.content}>
        <Header viewModel={viewModel} />
        <div>
          <CheckInNotifyGuide viewModel={viewModel.notifySettings} />
        </div>
        <Cards viewModel={viewModel} />
        <CheckInTable viewModel={viewModel} />
      </div>
    </LoadStatePageScaffold>
  )
}

/** A long sum fits by smaller figures. */
const widestReward = 146

function Header({ viewModel }: Props) {
  const reward = viewModel.challengeRewardText
  return (
    <header className={styles.header}>
      <div>
        <p className={styles.days}>
          已坚持<b className="figure">{viewModel.challengeCheckInTimes}</b>天
        </p>
        <p className={styles.period}>
          活动时间：{viewModel.challengeStartText}—{viewModel.challengeEndText}
        </p>
        <p className={styles.progress}>
          {viewModel.isChallengeSucceeded ? (
            <strong>挑战已完成！</strong>
          ) : (
            <>
              <span>
                挑战进度<b>{viewModel.challengeProgressText}</b>
              </span>
              <span>
                距离拿奖还有<b>{viewModel.challengeRemainDays}天</b>
              </span>
            </>
          )}
        </p>
      </div>
      <div className={styles.reward}>
        <h2>现金奖励</h2>
        <p>
          <b className="figure" style={{ fontSize: Math.min(26, widestReward / reward.length) }}>
            {reward}
          </b>
          元
        </p>
      </div>
    </header>
  )
}

/** What is to do today, and over it how it ended. */
function Cards({ viewModel }: Props) {
  const { isChallengeSucceeded, isChallengeRunning, isChallengeFailed } = viewModel
  if (viewModel.getTodayTasks().length === 0) return null
  return (
    <div className={styles.cards}>
      {isChallengeRunning && (
        <div inert={isChallengeSucceeded}>
          <TodayTasks viewModel={viewModel} />
        </div>
      )}
      {isChallengeSucceeded && (
        <ShadowCard className={classes(styles.card, styles.end)}>
          <h2>恭喜记账打卡挑战成功！</h2>
          <div>
            点击下方联系专属活动客服
            <TapGuard onTap={openContactUsPage}>联系客服 &gt;</TapGuard>
          </div>
        </ShadowCard>
      )}
      {isChallengeFailed && (
        <ShadowCard className={classes(styles.card, styles.end)}>
          <h2>很遗憾，打卡挑战失败！</h2>
          <div>未在活动有效期内完成所有打卡</div>
        </ShadowCard>
      )}
    </div>
  )
}

function TodayTasks({ viewModel }: Props) {
  const tasks = viewModel.getTodayTasks()
  return (
    <ShadowCard className={styles.card}>
      <h2>
        今日挑战任务 {viewModel.completedTaskCount}/{tasks.length}
      </h2>
      <ul>
        {tasks.map((task) => {
          const isDone = task.status === CheckInTaskStatus.completed
          return (
            <li key={task.task_type.value}>
              <div>
                <h3>{task.title}</h3>
                <p>{task.remark}</p>
              </div>
              <TapGuard
                className={classes(styles.task, isDone && styles.done)}
                onTap={() => viewModel.onChallengeTaskTap(task)}
              >
                {isDone ? '已完成' : task.task_type.label}
              </TapGuard>
            </li>
          )
        })}
      </ul>
    </ShadowCard>
  )
}
