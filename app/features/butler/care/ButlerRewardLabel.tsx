import { useEffect, useId, useState } from 'react'
import { appEventBus } from '../../../core/AppEventBus'
import { Emoji } from '../../../ui/Emoji'
import { RewardStateEvent } from '../events'
import styles from './ButlerRewardLabel.module.css'

/** ms */
const showTime = 2000

/** Floats up when the butler was cheered up or fed. */
export function ButlerRewardLabel() {
  const id = useId()
  const [reward, setReward] = useState<RewardStateEvent | null>(null)
  const [count, setCount] = useState(0)
  useEffect(() => {
    const show = (event: RewardStateEvent) => {
      setReward(event)
      setCount((count) => count + 1)
    }
    return appEventBus().subscribeEvent(RewardStateEvent, show, `rewardStateEvent${id}`)
  }, [id])
  useEffect(() => {
    if (!reward) return
    const timer = setTimeout(() => setReward(null), showTime)
    return () => clearTimeout(timer)
  }, [reward])
  if (!reward) return null
  return (
    <div key={count} className={styles.label} role="status">
      <Emoji emoji={reward.rewardKind === 'mood' ? '😊' : '🍯'} size={18} />
      <span className="medium13_666666">{reward.rewardText}</span>
    </div>
  )
}
