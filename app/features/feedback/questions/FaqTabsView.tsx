import { packageText } from '../../../core/texts/packageTexts'
import next from '../../../ui/icons/next.svg'
import { TapGuard } from '../../../ui/TapGuard'
import { SwipedPages, TabBar, TabHighlightBar } from '../../../ui/tabs'
import styles from './FaqTabsView.module.css'
import type { FaqGroup, SopHomeViewModel } from './SopHomeViewModel'

/** A tab for each group of questions. */
export function FaqTabsView({ viewModel, chosen }: { viewModel: SopHomeViewModel; chosen: FaqGroup }) {
  const groups = viewModel.groups.value
  const choose = (group: FaqGroup) => {
    viewModel.chosen.value = group
  }
  return (
    <>
      <div className={styles.bar}>
        <div>
          <TabBar
            tabs={groups.map(({ name }) => name)}
            chosen={chosen.name}
            onChoose={(name) => choose(groups.find((group) => group.name === name) ?? chosen)}
            indicator={<TabHighlightBar color="#65b4ff33" />}
          />
        </div>
      </div>
      <SwipedPages tabs={groups} chosen={chosen} onChoose={choose}>
        {({ questions }) => (
          <ul className={styles.questions}>
            {questions.map((question) => (
              <li key={question.id}>
                <TapGuard className="regular14_333333" onTap={() => viewModel.openQuestion(question)}>
                  <span>{question.title}</span>
                  <img src={next} alt="" width={16} height={16} />
                </TapGuard>
              </li>
            ))}
            {questions.length === 0 && <li className={styles.none}>{packageText('mx_sop', 'sopNoData')}</li>}
          </ul>
        )}
      </SwipedPages>
    </>
  )
}
