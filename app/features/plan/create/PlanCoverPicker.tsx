import type { PlanCoverModel } from '../../../../shared/records/plan'
import { showOverlay } from '../../../ui/overlay'
import { RoundedImage } from '../../../ui/pictures'
import { TapGuard } from '../../../ui/TapGuard'
import styles from './PlanCoverPicker.module.css'

/** The index of the cover that was tapped. -1 marks none. */
export function showPlanCoverPicker(
  covers: readonly PlanCoverModel[],
  selectedIndex: number,
): Promise<number | undefined> {
  const picker = (close: (index: number) => void) => (
    <PlanCoverPicker covers={covers} selectedIndex={selectedIndex} onPick={close} />
  )
  return showOverlay<number>(picker, { align: 'bottom' })
}

interface Props {
  covers: readonly PlanCoverModel[]
  selectedIndex: number
  onPick(index: number): void
}

function PlanCoverPicker({ covers, selectedIndex, onPick }: Props) {
  return (
    <section className={styles.sheet} aria-label="选择封面">
      <h2 className="medium15_333333">选择封面</h2>
      <div className={styles.covers}>
        {covers.map(({ url }, index) => (
          <TapGuard
            key={url}
            aria-label={`封面 ${index + 1}`}
            aria-pressed={index === selectedIndex}
            onTap={() => onPick(index)}
          >
            <RoundedImage source={url} width={343} height={169} radius={8} />
          </TapGuard>
        ))}
      </div>
    </section>
  )
}
