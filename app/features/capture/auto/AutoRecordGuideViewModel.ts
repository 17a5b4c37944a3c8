import { BaseViewModel } from '../../../core/BaseViewModel'
import { getLogger } from '../../../core/log'
import { Observable } from '../../../core/Observable'
import { appRouter } from '../../../core/router'
import { isAppIntentsSupported, refreshAppIntents } from '../../../host/appIntents'
import { openUrl } from '../../../host/urlLauncher'
import { showToast } from '../../../ui/toast'
import { trackAutoBillAction } from './trackAutoBillAction'

/** Without App Intents the shortcut reads the payment by itself and opens the app by a link. */
const shortcuts = {
  withAppIntents: 'shortcuts://import/auto-record',
  withoutAppIntents: 'shortcuts://import/auto-record-by-link',
}
const log = getLogger('AutoRecordGuideViewModel')

/** Leads through the two steps by which an iPhone notes payments. */
export class AutoRecordGuideViewModel extends BaseViewModel {
  /** 0 adds the shortcut, 1 says how to call it. */
  readonly step = new Observable(0)
  readonly isShortcutAdded = new Observable(false)
  /** The way to call it that is shown. */
  readonly way = new Observable(0)

  override initViewModel(): void {
    this.watchObservables([this.step, this.isShortcutAdded, this.way])
  }

  async addShortcut(): Promise<void> {
    trackAutoBillAction('添加快捷指令')
    const isSupported = await isAppIntentsSupported()
    const isRefreshed = isSupported && (await refreshAppIntents())
    log.info(`AppIntents support: ${isSupported}, refresh shortcuts: ${isRefreshed}`)
    log.info('去安装快捷指令')
    if (await openUrl(isSupported ? shortcuts.withAppIntents : shortcuts.withoutAppIntents)) {
      this.isShortcutAdded.value = true
      log.info('快捷指令安装成功')
    } else {
      showToast('打开失败，请先安装“快捷指令” APP')
      log.info('快捷指令安装失败')
    }
  }

  goOn(): void {
    if (this.isShortcutAdded.value) this.step.value = 1
    else showToast('请先添加快捷指令')
  }

  finish(): void {
    appRouter().popPageOf(this)
  }
}
