import { closeHostPage, openHostPage } from './hostPage'
import { PhonePage } from './PhonePage'
import styles from './PhonePage.module.css'

interface Question {
  app: string
  title: string
  question: string
  answers: readonly string[]
}

/** Another app asks something. Gives the place of the answer; nothing when the person goes back. */
export async function chooseInApp({ app, title, question, answers }: Question): Promise<number | undefined> {
  const chosen: number[] = []
  const choose = (index: number) => {
    chosen.push(index)
    closeHostPage()
  }
  await openHostPage(
    <PhonePage label={app} title={`${app} · ${title}`}>
      <div className={styles.card}>
        {question}
        {answers.map((answer, index) => (
          <button key={answer} type="button" className={styles.choice} onClick={() => choose(index)}>
            {answer}
          </button>
        ))}
      </div>
      <p>这里模拟其他应用。做出选择，或者返回啾朵口袋。</p>
    </PhonePage>,
  )
  return chosen[0]
}
