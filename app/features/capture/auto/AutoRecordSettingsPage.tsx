import { ShadowCard } from '../../../ui/buttons'
import picture from '../../../ui/pictures/guide-auto.svg'
import { TitledPageScaffold } from '../../../ui/TitledPageScaffold'
import { useObservable } from '../../../ui/useObservable'
import styles from './AutoRecordSettingsPage.module.css'
import { AutoSaveGuideSection } from './AutoSaveGuideSection'
import type { AutoSaveViewModel } from './AutoSaveViewModel'

export function AutoRecordSettingsPage({ viewModel }: { viewModel: AutoSaveViewModel }) {
  const questions = useObservable(viewModel.questions)
  return (
    <TitledPageScaffold title="自动记账">
      <div className={styles.page}>
        <div className={styles.header}>
          <p className="medium17_333333">
            付款成功
            <br />
            账单自动记好
          </p>
          <img src={picture} alt="" width={120} height={96} />
        </div>
        <AutoSaveGuideSection viewModel={viewModel} />
        {questions.length > 0 && (
          <section className={styles.questions} aria-label="常见问题">
            <h2 className="medium15_333333">常见问题</h2>
            <ShadowCard className={styles.card}>
              {questions.map(({ question, answer }) => (
                <div key={question}>
                  <h3 className="medium14_333333">Q：{question}</h3>
                  <p className="regular13_666666">A：{answer}</p>
                </div>
              ))}
            </ShadowCard>
          </section>
        )}
      </div>
    </TitledPageScaffold>
  )
}
