import { useEffect, useState } from 'react'
import { trackEvent } from '../../../core/analytics'
import { PrimaryButton } from '../../../ui/buttons'
import { Emoji } from '../../../ui/Emoji'
import { Fireworks } from '../../../ui/motion/Fireworks'
import { dismissOverlay, showOverlay } from '../../../ui/overlay'
import keepDays from '../../../ui/pictures/keep-days.svg'
import styles from './HomeKeepDayDialog.module.css'

const tag = 'HomeKeepDayDialog'
const content = '坚持记账'

/** Praises somebody who has kept the book for so many days. */
export async function showHomeKeepDayDialog(days: number): Promise<void> {
  await showOverlay(<HomeKeepDayDialog days={days} />, { tag })
}

function HomeKeepDayDialog({ days }: { days: number }) {
  const [shownAt] = useState(Date.now)
  useEffect(() => trackEvent('home_popcard_show', { content }), [])
  const close = () => {
    trackEvent('home_popcard_ck', { content, action: '好耶', duration: Date.now() - shownAt })
    dismissOverlay(tag)
  }
  return (
    <section className={styles.dialog} aria-label="坚持记账">
      <img src={keepDays} alt="" width={200} height={100} />
      <div className={styles.card}>
        <h2 className="medium16_333333">哇！你已经坚持记账</h2>
        <p className={styles.days}>
          <strong className="figure">{days}</strong>天
        </p>
        <p className={styles.praise}>
          <Emoji emoji="🎊" size={18} />
          简直是太棒了~
          <Emoji emoji="🎊" size={18} />
        </p>
      </div>
      <PrimaryButton onTap={close}>好耶</PrimaryButton>
      <Fireworks className={styles.fireworks} />
    </section>
  )
}
