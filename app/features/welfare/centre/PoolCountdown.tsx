import { useEffect, useEffectEvent, useState } from 'react'
import { padTwoDigits } from '../../../../shared/dates'
import styles from './CashPoolPage.module.css'
import type { NewWelfareCenterVM } from './NewWelfareCenterVM'

/** What is left of the period. At its end the page learns what it has brought. */
export function PoolCountdown({ viewModel }: { viewModel: NewWelfareCenterVM }) {
  const { value: endsAt } = viewModel.poolEndsAt
  const isUnknown = viewModel.isLoaded && !viewModel.isTimeKnown.value
  return (
    <p className={styles.countdown} role="timer">
      {endsAt > 0 ? (
        <TimeLeft key={endsAt} endsAt={endsAt} onEnd={() => viewModel.loadWelfareHome()} />
      ) : isUnknown ? (
        '联网后显示倒计时'
      ) : (
        '活动已结束'
      )}
    </p>
  )
}

function TimeLeft({ endsAt, onEnd }: { endsAt: number; onEnd(): void }) {
  const secondsLeft = () => Math.max(0, Math.ceil((endsAt - Date.now()) / 1000))
  const [left, setLeft] = useState(secondsLeft)
  const tick = useEffectEvent(() => {
    setLeft(secondsLeft())
    if (secondsLeft() === 0) onEnd()
    return secondsLeft() > 0
  })
  useEffect(() => {
    if (!tick()) return
    const timer = setInterval(() => tick() || clearInterval(timer), 1000)
    return () => clearInterval(timer)
  }, [])
  return `瓜分倒计时  ${formatDayCountdown(left).replace(':', '天')}`
}

/** "2:03:04:05" */
export function formatDayCountdown(seconds: number): string {
  const parts = [seconds / 3600, seconds / 60, seconds].map(Math.trunc)
  const [hours = 0, minutes = 0, rest = 0] = parts
  const clock = [hours % 24, minutes % 60, rest % 60].map(padTwoDigits)
  return `${Math.trunc(hours / 24)}:${clock.join(':')}`
}
