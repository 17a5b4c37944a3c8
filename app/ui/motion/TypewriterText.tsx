import { useEffect, useState } from 'react'
import { isMotionReduced } from './isMotionReduced'
import styles from './motion.module.css'

interface Props {
  text: string
  /** ms, of the whole text */
  duration?: number
}

/** Types a text letter by letter. What is still to come has its place already. */
export function TypewriterText({ text, duration = 960 }: Props) {
  const letters = Array.from(text)
  const [typed, setTyped] = useState({ text, count: 0 })
  if (typed.text !== text) setTyped({ text, count: 0 })
  const isDone = typed.count >= letters.length
  const pace = isMotionReduced() ? 0 : duration / letters.length
  useEffect(() => {
    if (isDone) return
    const type = () => setTyped((last) => ({ ...last, count: last.count + 1 }))
    const timer = setInterval(type, pace)
    return () => clearInterval(timer)
  }, [isDone, pace])
  return (
    <span>
      {letters.slice(0, typed.count).join('')}
      <span className={styles.toCome}>{letters.slice(typed.count).join('')}</span>
    </span>
  )
}
