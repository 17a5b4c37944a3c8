import { useEffect, useState } from 'react'
import type { FeedbackBizModel } from '../../../../shared/records/feedback'
import { packageText } from '../../../core/texts/packageTexts'
import { classes } from '../../../ui/classes'
import { LoadingAnimation } from '../../../ui/motion/LoadingAnimation'
import { showOverlay } from '../../../ui/overlay'
import { loadFeedbackCategories } from '../sopRequests'
import styles from './FeedbackCategorySheet.module.css'
import { SopSheet } from './SopSheet'

/** What a fault is about; nothing when the person puts the sheet away. */
export function pickCategory(): Promise<string | undefined> {
  return showOverlay<string>((close) => <FeedbackCategorySheet close={close} />, {
    align: 'bottom',
    animation: 'fade',
  })
}

function FeedbackCategorySheet({ close }: { close(category?: string): void }) {
  const [categories, setCategories] = useState<FeedbackBizModel[] | null>(null)
  const [selected, setSelected] = useState<string>()
  useEffect(() => void loadFeedbackCategories().then(setCategories), [])
  return (
    <SopSheet onCancel={() => close()} onConfirm={() => close(selected)}>
      <div className={styles.categories}>
        {!categories && <LoadingAnimation running />}
        {categories?.length === 0 && (
          <p className="regular14_999999">{packageText('mx_sop', 'sopGetCategoryFail')}</p>
        )}
        {categories?.map(({ name }) => (
          <button
            key={name}
            type="button"
            aria-pressed={name === selected}
            className={classes(styles.category, name === selected && styles.selected)}
            onClick={() => setSelected(name)}
          >
            {name}
          </button>
        ))}
      </div>
    </SopSheet>
  )
}
