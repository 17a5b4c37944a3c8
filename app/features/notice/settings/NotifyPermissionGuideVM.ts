import { BaseViewModel } from '../../../core/BaseViewModel'
import { getLogger } from '../../../core/log'
import { appRouter } from '../../../core/router'
import { appLifecycleTracker } from '../../../host/AppLifecycleTracker'
import { openAppSettings } from '../../../host/permissions'
import { getPushSwitchState } from '../../../host/push'

/** Closes its page as soon as the phone allows notifications. */
export class NotifyPermissionGuideVM extends BaseViewModel {
  private isPermitted = false

  override initViewModel(): void {
    this.keep(appLifecycleTracker().addLifecycleListener(() => void this.lookAtPermission()))
  }

  async onNotifyGuideButtonTap(): Promise<void> {
    if (this.isPermitted) appRouter().popPageOf(this)
    else await openAppSettings()
  }

  private async lookAtPermission(): Promise<void> {
    this.isPermitted = await getPushSwitchState()
    if (!this.isPermitted) return
    getLogger('AppLog').info('通知权限已授权， 直接返回通知设置页面')
    appRouter().popPageOf(this)
  }
}
