import { useRef } from 'react'
import { drawPicture } from '../../../ui/drawPicture'
import { FitHeightBox } from '../../../ui/FitHeightBox'
import { dismissOverlay, showOverlay } from '../../../ui/overlay'
import { PosterFooter } from '../../../ui/PosterFooter'
import { bottomSafeSpacingFrom, screenHeight } from '../../../ui/screen'
import { SharePanel } from '../../../ui/sheets/SharePanel'
import type { SavingsPlanForm } from '../SavingsPlanForm'
import { trackSavingPlanEvent } from '../trackSavingPlanEvent'
import { PlanPartners } from './PlanPartners'
import styles from './SavePlanShareDialog.module.css'

const tag = 'SavePlanShareDialog'
/** Of what lies around the poster: the panel, and the room above and below it. */
const othersHeight = () => 176 + bottomSafeSpacingFrom(44) + 56 + 20

/** A plan's card as a poster, and who may get it. Ends when it is gone. */
export async function showSavePlanShareDialog(cardPicture: Blob, planForm: SavingsPlanForm): Promise<void> {
  const address = URL.createObjectURL(cardPicture)
  await showOverlay(<SavePlanShareDialog cardAddress={address} planForm={planForm} />, {
    tag,
    align: 'bottom',
    keepSingle: true,
  })
  URL.revokeObjectURL(address)
}

function SavePlanShareDialog({ cardAddress, planForm }: { cardAddress: string; planForm: SavingsPlanForm }) {
  const poster = useRef<HTMLDivElement>(null)
  const track = (channel: string) => {
    if (channel !== '取消') trackSavingPlanEvent(`分享（${channel.toUpperCase()}）`, planForm)
  }
  return (
    <section className={styles.dialog} aria-label="分享计划">
      <FitHeightBox height={screenHeight() - othersHeight()}>
        <div ref={poster} className={styles.poster}>
          <PlanPartners />
          <img src={cardAddress} alt={planForm.title} className={styles.card} />
          <PosterFooter slogan="一起为未来约定心愿和计划" />
        </div>
      </FitHeightBox>
      <SharePanel
        makePicture={() => drawPicture(poster.current)}
        canSave
        onChoose={track}
        onClose={() => dismissOverlay(tag)}
      />
    </section>
  )
}
