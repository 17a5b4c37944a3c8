import { QaListModel, type QaModel } from '../../../../shared/records/questions'
import { trackCmgoEvent, trackEvent } from '../../../core/analytics'
import { BaseViewModel } from '../../../core/BaseViewModel'
import { isDebugEnabled, manifestValue } from '../../../core/manifest'
import { Observable } from '../../../core/Observable'
import { ObservableList } from '../../../core/ObservableList'
import { appRouter } from '../../../core/router'
import { getStoreValue, setStoreValue } from '../../../core/StoreBox'
import { commonStore, deviceInfoBox } from '../../../core/stores'
import { toWebRoute } from '../../../core/webRoute'
import { appLifecycleTracker } from '../../../host/AppLifecycleTracker'
import { autoSaveSwitch, isAutoSaveAccessibilityOpen, openAccessibility } from '../../../host/autoSave'
import {
  openDeviceSettings,
  openHuaweiAppDetails,
  openSystemSettingPermission,
  openXiaomiAutoStart,
  openXiaomiPermissionEditor,
  requestAutoStartPermission,
} from '../../../host/makerPages'
import { openAppSettings } from '../../../host/permissions'
import { apiGet } from '../../../net/apiRequest'
import { showToast } from '../../../ui/toast'
import { showVideoDialog } from '../../../ui/videos/showVideoDialog'
import { AndroidAutoSave, guideVideoForStep, normalizedPhoneBrand } from './AndroidAutoSave'
import { trackAutoBillAction } from './trackAutoBillAction'

/** Up to this version vivo has a page for what starts by itself. */
const lastVivoWithAutoStart = 33

/** Prepares an Android phone to note payments by itself. */
export class AutoSaveViewModel extends BaseViewModel {
  readonly questions = new ObservableList<QaModel>()
  readonly isOn = new Observable(getStoreValue(false, autoSaveSwitch, commonStore()))
  /** The phone lets the app read what a payment shows. */
  readonly isServiceOn = new Observable(false)

  override initViewModel(): void {
    trackCmgoEvent('Account.Auto.IM')
    trackEvent('manage_auto_bill_show')
    this.watchObservables([this.questions, this.isOn, this.isServiceOn])
    const lifecycle = appLifecycleTracker()
    this.keep(
      lifecycle.addLifecycleListener(() => {
        if (lifecycle.state.value === 'resumed') void this.refreshAccessibilityState()
      }),
    )
    void this.loadAutoSaveQa()
    void this.switchOffWithoutService()
  }

  setAutoSaveEnabled(isOn: boolean): void {
    this.isOn.value = isOn
    setStoreValue(isOn, autoSaveSwitch, commonStore())
  }

  onAutoSaveSwitchTap(): void {
    if (this.isOn.value) {
      this.setAutoSaveEnabled(false)
      return
    }
    trackAutoBillAction('点击开启自动记账')
    if (this.isServiceOn.value) {
      this.setAutoSaveEnabled(true)
      trackCmgoEvent('Account.Auto.Button.SUC')
      trackAutoBillAction('开启自动记账成功')
    } else showToast('请先打开一下无障碍服务～')
  }

  async openAccessibilitySettings(): Promise<void> {
    if (!this.isServiceOn.value) await openAccessibility()
  }

  /** The phone's page for it, which depends on its maker. */
  async openPermissionStep(step: AndroidAutoSave): Promise<unknown> {
    const brand = normalizedPhoneBrand()
    const isXiaomi = brand === 'xiaomi'
    switch (step) {
      case AndroidAutoSave.launchBackground:
        return isXiaomi ? openXiaomiPermissionEditor() : openAppSettings()
      case AndroidAutoSave.savePower:
        return isXiaomi ? openAppSettings() : openSystemSettingPermission()
      case AndroidAutoSave.backgroundPop:
        return brand === 'huawei' && openHuaweiAppDetails()
      case AndroidAutoSave.autoStart: {
        const isNewVivo = brand === 'vivo' && getStoreValue(0, 'osv', deviceInfoBox()) > lastVivoWithAutoStart
        if (isXiaomi) return openXiaomiAutoStart()
        if (brand === 'honor') return openDeviceSettings()
        return isNewVivo ? openAppSettings() : requestAutoStartPermission()
      }
    }
  }

  async playStepVideo(step: AndroidAutoSave): Promise<void> {
    const video = guideVideoForStep(step)
    if (video) await showVideoDialog(video)
  }

  async openStepTutorial(place: number): Promise<void> {
    const brand = normalizedPhoneBrand().replace('honor', 'huawei')
    const site = manifestValue(isDebugEnabled() ? 'web/testUrl' : 'web/url')
    // The site takes "^^^" for "&", which would end its own address.
    const page = `/tutorial?brand=${brand}^^^type=${place}`
    await appRouter().push(toWebRoute(`${site}/index.html?mxredirect=${page}`))
  }

  private async loadAutoSaveQa(): Promise<void> {
    const { dataOnSuccess } = await apiGet('/api/auto/qa/android', QaListModel)
    if (dataOnSuccess) this.questions.replaceObservableList(dataOnSuccess.qas ?? [])
  }

  private async refreshAccessibilityState(): Promise<void> {
    const isOpen = await isAutoSaveAccessibilityOpen()
    if (isOpen !== null && isOpen !== this.isServiceOn.value) this.isServiceOn.value = isOpen
  }

  /** Somebody may have turned the service off in the phone's settings. */
  private async switchOffWithoutService(): Promise<void> {
    const isOpen = await isAutoSaveAccessibilityOpen()
    if (isOpen === false && this.isOn.value) this.setAutoSaveEnabled(false)
  }
}
