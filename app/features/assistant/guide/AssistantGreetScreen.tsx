import { PrimaryButton } from '../../../ui/buttons'
import { classes } from '../../../ui/classes'
import pair from '../../../ui/pictures/match-pair.svg'
import { useObservable } from '../../../ui/useObservable'
import styles from './AssistantGreetScreen.module.css'
import type { AssistantGreetViewModel } from './AssistantGreetViewModel'

export function AssistantGreetScreen({ viewModel }: { viewModel: AssistantGreetViewModel }) {
  const isExiting = useObservable(viewModel.exiting)
  return (
    <main className={classes(styles.screen, isExiting && styles.exiting)} aria-label="小助手">
      <SpeechBubble className={styles.first}>你好呀，我们是小啾朵～</SpeechBubble>
      <SpeechBubble className={styles.second}>今天起，我们就是你的私人财务小助手啦！</SpeechBubble>
      <img src={pair} alt="" width={146} height={96} className={styles.pair} />
      {useObservable(viewModel.buttonVisible) && (
        <div className={styles.button}>
          <PrimaryButton onTap={() => void viewModel.leave()}>好的</PrimaryButton>
        </div>
      )}
    </main>
  )
}

function SpeechBubble({ children, className }: { children: string; className?: string | undefined }) {
  return (
    <div className={classes(styles.bubble, className)}>
      <p className="medium14_333333">{children}</p>
      <svg viewBox="0 0 20 10" width={20} height={10} aria-hidden>
        <path d="M0 0 8 8.5q2 2 4 0L20 0Z" fill="white" />
      </svg>
    </div>
  )
}
