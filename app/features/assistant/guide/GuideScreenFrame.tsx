import { type ReactNode, useEffect, useRef } from 'react'
import { onScreenKeyboard } from '../../../host/onScreenKeyboard'
import { classes } from '../../../ui/classes'
import { RoundProgressBar } from '../../../ui/marks'
import { TypewriterText } from '../../../ui/motion/TypewriterText'
import mascot from '../../../ui/pictures/mascot.svg'
import { pointsOf } from '../../../ui/screen'
import { useObservable } from '../../../ui/useObservable'
import type { GuideFrameViewModel } from './GuideFrameViewModel'
import styles from './GuideScreenFrame.module.css'

interface Props {
  viewModel: GuideFrameViewModel
  /** What the mascot says. */
  text: string
  /** What can be answered. */
  children: ReactNode
  /** At the lower edge. */
  bottom: ReactNode
}

/** The mascot asks in a bubble; the answers stand below. */
export function GuideScreenFrame({ viewModel, text, children, bottom }: Props) {
  const bubble = useObservable(viewModel.bubble)
  const answers = useObservable(viewModel.answersArea)
  const isTextVisible = useObservable(viewModel.textVisible)
  const { height, covers } = useObservable(onScreenKeyboard())
  const answersArea = useRef<HTMLDivElement>(null)
  // A keyboard goes on with the new answers.
  useEffect(() => {
    if (answers === 'in') answersArea.current?.focus({ preventScroll: true })
  }, [answers])
  // Where the keyboard makes the page smaller, the screen goes on below it and nothing moves.
  const below = pointsOf(height - covers)
  return (
    <main className={styles.screen} style={{ height: `calc(100% + ${below}px)` }} aria-label="小助手">
      <div className={styles.progress}>
        <RoundProgressBar
          label="进度"
          value={useObservable(viewModel.progress)}
          course={{ duration: 400, easing: 'ease-out' }}
        />
      </div>
      <div className={styles.question}>
        <p className={classes('medium14_333333', styles.bubble, styles[`${bubble}Bubble`])}>
          {isTextVisible && <TypewriterText text={text} />}
        </p>
        <img src={mascot} alt="" width={84} height={84} />
      </div>
      <div
        ref={answersArea}
        className={classes(styles.answers, styles[`${answers}Answers`])}
        tabIndex={-1}
        inert={answers !== 'in'}
      >
        {children}
      </div>
      <div className={styles.bottom}>{bottom}</div>
    </main>
  )
}
