import { trackCmgoEvent } from '../../../core/analytics'
import { manifestValue } from '../../../core/manifest'
import { appRouter } from '../../../core/router'
import { toWebRoute } from '../../../core/webRoute'
import { DirectionTrianglePainter } from '../../../ui/drawings/shapes'
import { Emoji } from '../../../ui/Emoji'
import settings from '../../../ui/icons/settings.svg'
import { LoadStatePageScaffold } from '../../../ui/LoadStatePageScaffold'
import { TapGuard } from '../../../ui/TapGuard'
import { useObservable } from '../../../ui/useObservable'
import { ButlerSkeletonView } from '../figure/ButlerSkeletonView'
import styles from './ButlerDetailPage.module.css'
import type { ButlerDetailViewModel } from './ButlerDetailViewModel'
import { ButlerMeterCard } from './ButlerMeterCard'
import { ButlerRewardLabel } from './ButlerRewardLabel'

export function ButlerDetailPage({ viewModel }: { viewModel: ButlerDetailViewModel }) {
  useObservable(viewModel)
  const words = viewModel.bubbleText.value
  return (
    <LoadStatePageScaffold
      title={viewModel.butler.keeper_name || '小管家'}
      titleView={<h1 className="medium14_333333">{viewModel.butler.keeper_name}</h1>}
      loadState={viewModel.loadState}
      onRetry={() => viewModel.load()}
      actions={
        <TapGuard
          className={styles.settings}
          onTap={() => appRouter().push('/butler/butler_setting_page')}
          aria-label="小管家设置"
        >
          <img src={settings} alt="" width={24} height={24} />
        </TapGuard>
      }
    >
      <div className={styles.page}>
        <TapGuard className={styles.promotion} onTap={openButlerPromoPage}>
          <Emoji emoji="📣" size={24} />
          安利活动
        </TapGuard>
        <div className={styles.stage}>
          <ButlerSkeletonView queue={viewModel.animations} width={200} height={360} />
          {words && (
            <p className={styles.words} role="status">
              {words}
              <DirectionTrianglePainter direction="down" color="white" width={14} height={7} />
            </p>
          )}
          <ButlerRewardLabel />
        </div>
        <ButlerMeterCard viewModel={viewModel} />
      </div>
    </LoadStatePageScaffold>
  )
}

function openButlerPromoPage() {
  trackCmgoEvent('GJ.AL.CK')
  return appRouter().push(toWebRoute(`${manifestValue('web/url')}/index.html?mxredirect=/housekeeper`))
}
