import type { ButlerInfo } from '../../../shared/records/butler'
import { generateCompactUuid } from '../../../shared/records/message'
import { appEventBus } from '../../core/AppEventBus'
import { BaseViewModel } from '../../core/BaseViewModel'
import { getLogger } from '../../core/log'
import { Observable } from '../../core/Observable'
import { appLifecycleTracker } from '../../host/AppLifecycleTracker'
import { connectivityService } from '../../host/ConnectivityService'
import { MatchStateEvent } from '../account/events'
import { imService } from '../chat/IMService'
import { LiveStreamOpenedEvent } from '../chat/liveMessages'
import { butlerService } from './ButlerService'
import { ButlerChangedEvent } from './events'

/**
 * Whom the butler's page shows (`ButlerV2ViewModel`). It doesn't follow every change: an egg that was broken shows until
 * it has cracked.
 */
export class ButlerTabViewModel extends BaseViewModel {
  readonly butler = new Observable<ButlerInfo | null>(butlerService().currentButlerInfo)
  readonly hasFailed = new Observable(false)

  override initViewModel(): void {
    const reload = () => void this.reloadAdoptedButler()
    // The page may lie in the stack twice.
    const key = `butlerTab${generateCompactUuid()}`
    const { state } = appLifecycleTracker()
    const { isOnline } = connectivityService()
    this.keep(
      appEventBus().subscribeEvent(MatchStateEvent, reload, `${key}Match`),
      appEventBus().subscribeEvent(
        ButlerChangedEvent,
        ({ butlerInfo, refreshTab }) => {
          if (refreshTab) this.butler.value = butlerInfo
        },
        `${key}_State`,
      ),
      appEventBus().subscribeEvent(LiveStreamOpenedEvent, reload, `${key}LiveStreamOpened`),
      imService().addMessageHandler(({ type }) => {
        if (type.name === 'match' || type.name === 'pickButler') reload()
      }, `${key}_state_mq`),
      state.subscribe(() => state.value === 'resumed' && reload()),
      isOnline.subscribe(() => isOnline.value && reload()),
    )
    reload()
  }

  async reloadAdoptedButler(): Promise<ButlerInfo | null> {
    this.hasFailed.value = false
    // That of a former partnership goes before anybody answers.
    if (!butlerService().currentButlerInfo) this.butler.value = null
    const butler = await butlerService().fetchButlerState()
    getLogger('AppLog').info(`当前领养的小管家状态:${butler?.phase ?? 0}`)
    this.butler.value = butler
    this.hasFailed.value = butler === null
    return butler
  }
}
