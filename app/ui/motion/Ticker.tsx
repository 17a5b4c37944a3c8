import { type ReactNode, useEffect, useState } from 'react'
import { classes } from '../classes'
import styles from './Ticker.module.css'

const restTime = 2000

/** Shows one row after the other, all of one height, and begins anew after the last. */
export function Ticker({ rows, height }: { rows: readonly ReactNode[]; height: number }) {
  const [step, setStep] = useState(0)
  const moves = rows.length > 1
  useEffect(() => {
    if (!moves) return
    const timer = setInterval(() => setStep((last) => last + 1), restTime)
    return () => clearInterval(timer)
  }, [moves])
  const hasMoved = moves && step > 0
  return (
    <div className={styles.ticker} style={{ height }}>
      <div key={step} className={classes(styles.rows, hasMoved && styles.moved)}>
        {hasMoved && <div aria-hidden>{rows[(step - 1) % rows.length]}</div>}
        <div>{rows[step % rows.length]}</div>
      </div>
    </div>
  )
}
