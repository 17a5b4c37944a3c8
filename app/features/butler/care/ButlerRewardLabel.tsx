import { useEffect, useId, useState } from 'react'
import { appEventBus } from '../../../core/AppEventBus'
import { Emoji } from '../../../ui/Emoji'
import { isMotionReduced } from '../../../ui/motion/isMotionReduced'
import { RewardStateEvent } from '../events'
import styles from './ButlerRewardLabel.module.css'

/** ms */
const showTime = 2000
const rise = [
  { opacity: 0.3, translate: '0 0' },
  { opacity: 1, offset: 0.48 },
  { opacity: 0.3, offset: 0.96 },
  { opacity: 0, translate: '0 -80px' },
]

/** Without motion it stays where it is, to be read. */
function floatUp(label: HTMLElement | null): void {
  if (!isMotionReduced())
    label?.animate(rise, { duration: showTime, easing: 'ease-in-out', fill: 'forwards' })
}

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
    <div key={count} ref={floatUp} className={styles.label} role="status">
      <Emoji emoji={reward.rewardKind === 'mood' ? '😊' : '🍯'} size={18} />
      <span className="medium13_666666">{reward.rewardText}</span>
    </div>
  )
}
