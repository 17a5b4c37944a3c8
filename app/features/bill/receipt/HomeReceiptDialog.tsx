import { useEffect, useState } from 'react'
import { appEventBus } from '../../../core/AppEventBus'
import { PrimaryButton, SecondaryButton } from '../../../ui/buttons'
import { classes } from '../../../ui/classes'
import { drawAtStart } from '../../../ui/motion/drawAtStart'
import { dismissOverlay, showOverlay } from '../../../ui/overlay'
import { useOwnViewModel } from '../../../ui/useOwnViewModel'
import { HomeReceiptRefreshEvent } from '../events'
import { DayReceiptViewModel } from './DayReceiptViewModel'
import styles from './HomeReceiptDialog.module.css'
import { ReceiptView } from './ReceiptView'

const tag = 'HomeReceiptDialog'
const startsAfter = 300

/** Prints the receipt of a day over the page. */
export function openHomeReceiptDialog(day: string): void {
  void showOverlay(<HomeReceiptDialog day={day} />, { tag, animation: 'fade', enterTime: 200 })
}

function HomeReceiptDialog({ day }: { day: string }) {
  const [isPrinted, setPrinted] = useState(false)
  const [canAct, setCanAct] = useState(false)
  useEffect(() => {
    const timer = setTimeout(() => setPrinted(true), startsAfter)
    return () => clearTimeout(timer)
  }, [])
  const endSlide = () => {
    if (isPrinted) setCanAct(true)
    else dismissOverlay(tag)
  }
  return (
    <div className={styles.dialog}>
      <div className={styles.printer} />
      <div className={styles.outlet}>
        <div
          ref={drawAtStart}
          className={classes(styles.receipt, isPrinted && styles.printed)}
          onTransitionEnd={(event) => event.target === event.currentTarget && endSlide()}
        >
          <HomeReceiptPage day={day} />
        </div>
      </div>
      <div className={styles.buttons}>
        {canAct && isPrinted && (
          <>
            <SecondaryButton onTap={() => setPrinted(false)}>返回</SecondaryButton>
            <PrimaryButton onTap={() => appEventBus().fireEvent(new HomeReceiptRefreshEvent())}>
              分享小票
            </PrimaryButton>
          </>
        )}
      </div>
    </div>
  )
}

/** Knows the parts that the picture is made of, so it shares the receipt whoever asks for it. */
class HomeReceiptViewModel extends DayReceiptViewModel {
  override initViewModel(): void {
    super.initViewModel()
    const share = () => void this.shareReceipt()
    this.keep(appEventBus().subscribeEvent(HomeReceiptRefreshEvent, share, 'HomeReceiptPage'))
  }
}

function HomeReceiptPage({ day }: { day: string }) {
  const viewModel = useOwnViewModel(() => new HomeReceiptViewModel(day))
  return <ReceiptView viewModel={viewModel} framed />
}
