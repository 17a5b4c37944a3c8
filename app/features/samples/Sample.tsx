import { type ReactNode, useState } from 'react'
import { PrimaryButton } from '../../ui/buttons'
import styles from './Sample.module.css'

interface Props {
  /** As the code calls it. */
  name: string
  /** What there is to know when trying it. */
  about?: string
  children?: ReactNode
}

/** One piece, with its settings. */
export function Sample({ name, about, children }: Props) {
  return (
    <section className={styles.sample} aria-label={name}>
      <header>
        <h2>{name}</h2>
        {about && <p className="regular13_999999">{about}</p>}
      </header>
      {children}
    </section>
  )
}

/** One that is opened, and shows what it answered. */
export function AnswerSample({ run, children, ...sample }: Props & { run(): unknown }) {
  const [answer, setAnswer] = useState('')
  const open = async () => {
    setAnswer('…')
    setAnswer(await answerText(run))
  }
  return (
    <Sample {...sample}>
      {children}
      <PrimaryButton onTap={open}>打开</PrimaryButton>
      {answer && <output className={styles.answer}>{answer}</output>}
    </Sample>
  )
}

async function answerText(run: () => unknown): Promise<string> {
  try {
    return JSON.stringify(await run()) ?? '没有结果'
  } catch (error) {
    return String(error)
  }
}
