import { useEffect } from 'react'
import { checkInTable } from '../../../shared/checkInTable'
import { CheckInStatus } from '../../../shared/records/challenge'
import { appEventBus } from '../../core/AppEventBus'
import { toChineseNumeral } from '../../core/toChineseNumeral'
import { ShadowCard } from '../../ui/buttons'
import { classes } from '../../ui/classes'
import { SwipedPages } from '../../ui/tabs'
import styles from './CheckInTable.module.css'
import { SwitchCheckInEvent } from './events'
import type { HabitChallengeViewModel } from './HabitChallengeViewModel'

interface Props {
  viewModel: HabitChallengeViewModel
}

const { daysPerPage, checkInPageCount } = checkInTable
const stages = Array.from({ length: checkInPageCount }, (_, index) => ({ name: String(index + 1) }))

/** Every day of the challenge, in stages that are turned like pages. */
export function CheckInTable({ viewModel }: Props) {
  const { currentCheckInPage, challenge } = viewModel
  const page = currentCheckInPage.value
  const turnTo = (page: number) => {
    currentCheckInPage.value = page
  }
  useEffect(
    () =>
      appEventBus().subscribeEvent(
        SwitchCheckInEvent,
        ({ page }) => {
          currentCheckInPage.value = page
        },
        'vip_checkin_tableSwitchCheckInEvent',
      ),
    [currentCheckInPage],
  )
  const [firstStage] = stages
  if (!firstStage) return null
  return (
    <ShadowCard className={styles.table}>
      <header className={styles.header}>
        <Arrow label="上一阶段" turn={page > 1 && (() => turnTo(page - 1))} />
        <h2>阶段{toChineseNumeral(page)}</h2>
        <Arrow label="下一阶段" turn={page < checkInPageCount && (() => turnTo(page + 1))} isForward />
        <p>
          已补签次数：<b>{challenge.value.make_up_times}次</b>
        </p>
      </header>
      <div className={styles.stages}>
        <SwipedPages
          tabs={stages}
          chosen={stages[page - 1] ?? firstStage}
          onChoose={(stage) => turnTo(Number(stage.name))}
        >
          {({ name }) => <Stage viewModel={viewModel} page={Number(name)} />}
        </SwipedPages>
      </div>
    </ShadowCard>
  )
}

function Arrow({
  label,
  turn,
  isForward,
}: {
  label: string
  turn: false | (() => void)
  isForward?: boolean
}) {
  return (
    <button
      type="button"
      aria-label={label}
      disabled={!turn}
      onClick={turn || undefined}
      className={classes(styles.arrow, isForward && styles.forward)}
    />
  )
}

function Stage({ viewModel, page }: Props & { page: number }) {
  const before = (page - 1) * daysPerPage
  const days = page === checkInPageCount ? viewModel.challengeTotalDays - before : daysPerPage
  return (
    <ol className={styles.days}>
      {Array.from({ length: Math.max(0, days) }, (_, index) => before + index + 1).map((number) => (
        <DayCell key={number} viewModel={viewModel} number={number} />
      ))}
    </ol>
  )
}

function DayCell({ viewModel, number }: Props & { number: number }) {
  const { challengeCurrentNumber } = viewModel
  const status = viewModel.getCheckInRecords()[number - 1]?.status
  const isReceived = status === CheckInStatus.received
  const isTurning = isReceived && viewModel.collectedDays.value.includes(number)
  const isToday = number === challengeCurrentNumber
  const isMissed = number < challengeCurrentNumber
  const face = isToday ? styles.today : isMissed ? styles.missed : styles.ahead
  const text = isToday ? '今' : number
  if (isReceived)
    return (
      <li aria-label={`第${number}天 已打卡`} className={classes(isTurning && styles.turning)}>
        {isTurning && <div className={classes(styles.face, styles.old, face)}>{text}</div>}
        <div className={classes(styles.face, styles.received)}>
          {number}
          <CheckMark />
        </div>
      </li>
    )
  if (!isMissed || isToday) return <li className={classes(styles.face, face)}>{text}</li>
  const canMakeUp = status !== CheckInStatus.completed
  return (
    <li>
      <button
        type="button"
        aria-label={`第${number}天${canMakeUp ? ' 补签' : ''}`}
        className={classes(styles.face, face)}
        onClick={() => viewModel.openMissedDay(number)}
      >
        {text}
        {canMakeUp && <span className={styles.makeUp}>补签</span>}
      </button>
    </li>
  )
}

const CheckMark = () => (
  <svg width="12.67" height="10.33" viewBox="0 0 38 31" aria-hidden="true">
    <path d="M4 16 15 26 34 5" pathLength="1" />
  </svg>
)
