import { appEventBus } from '../../../core/AppEventBus'
import { getLogger } from '../../../core/log'
import { PrimaryButton } from '../../../ui/buttons'
import { LayoutStyle } from '../../../ui/LayoutStyle'
import { LoadStatePageScaffold } from '../../../ui/LoadStatePageScaffold'
import { whileLoading } from '../../../ui/loading'
import guide from '../../../ui/pictures/butler-guide.svg'
import { butlerService } from '../ButlerService'
import { ButlerChangedEvent } from '../events'
import styles from './ButlerAdoptPage.module.css'

/** The butler's pages move on to the egg by themselves. */
async function adoptButler(): Promise<void> {
  const result = await whileLoading(() => butlerService().claimButler())
  if (!result) return
  getLogger('AppLog').info(`领取小管家成功:${JSON.stringify(result)}`)
  const butler = butlerService().currentButlerInfo
  if (butler) appEventBus().fireEvent(new ButlerChangedEvent(butler, true))
}

/** Invites two people to adopt a butler. */
export function ButlerAdoptPage() {
  return (
    <LoadStatePageScaffold title="领养小管家" titleView={<span />} layout={LayoutStyle.fromTop}>
      <div className={styles.page}>
        <img src={guide} alt="" className={styles.guide} />
        <header>
          <h1>领养AI财务小管家</h1>
          <p>解锁更多记账玩法</p>
        </header>
        <PrimaryButton className={styles.adopt} onTap={adoptButler}>
          开启AI小管家
        </PrimaryButton>
      </div>
    </LoadStatePageScaffold>
  )
}
