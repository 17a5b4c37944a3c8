import { generateCompactUuid } from '../../../../shared/records/message'
import { NotifySettingsModel } from '../../../../shared/records/notifySettings'
import { appEventBus } from '../../../core/AppEventBus'
import { setUserProperties } from '../../../core/analytics'
import { BaseViewModel } from '../../../core/BaseViewModel'
import { Observable } from '../../../core/Observable'
import { appRouter, isPageRouteCurrent } from '../../../core/router'
import { appLifecycleTracker } from '../../../host/AppLifecycleTracker'
import { openAppSettings, Permission, PermissionStatus, requestPermission } from '../../../host/permissions'
import { getPushSwitchState } from '../../../host/push'
import type { NetLoadState } from '../../../ui/LoadStatePageScaffold'
import { showToast } from '../../../ui/toast'
import { type NotifyChanges, NotifySetChangeEvent, notifySettings } from './notifySettings'

interface Options {
  /** Turn the main switch on as soon as the phone allows it, … */
  autoEnablePush?: boolean
  /** … and with it what is told about the bookkeeping. */
  autoEnableKeeping?: boolean
  /** The page that these settings are a part of, when they have none of their own. */
  page?: BaseViewModel | null
}

/** What the person wants to be told by the phone. */
export class NotifySetVM extends BaseViewModel {
  /** Empty until they have come. */
  readonly settings = new Observable(NotifySettingsModel.fromJson({}))
  readonly loadState = new Observable<NetLoadState>('loading')
  readonly isPermitted = new Observable(true)
  /** As they came first. */
  settingsSnapshot: NotifySettingsModel | null = null
  private readonly page: BaseViewModel

  constructor(private readonly options: Options = {}) {
    super()
    this.page = options.page ?? this
  }

  override initViewModel(): void {
    this.watchObservables([this.settings, this.loadState, this.isPermitted])
    const { state } = appLifecycleTracker()
    this.keep(
      appEventBus().subscribeEvent(
        NotifySetChangeEvent,
        () => this.followChange(),
        `NotifySetVM_notify_set_change_event_${generateCompactUuid()}`,
      ),
      state.subscribe(() => {
        if (state.value === 'resumed' && isPageRouteCurrent(this.page)) void this.enableNotifySettings()
      }),
    )
    void this.initNotifySettingsPage()
  }

  get isLoaded(): boolean {
    return this.settingsSnapshot !== null
  }

  /** True when they have come. */
  async loadNotifySettings({ enableIfPermitted = false } = {}): Promise<boolean> {
    const isLoaded = await notifySettings().load({ enableIfPermitted })
    this.isPermitted.value = await getPushSwitchState()
    if (isLoaded) this.settingsSnapshot ??= notifySettings().current
    this.show()
    this.loadState.value = this.isLoaded ? 'done' : 'error'
    return isLoaded
  }

  retry(): Promise<void> {
    this.loadState.value = 'loading'
    return this.initNotifySettingsPage()
  }

  /** True when the server has taken them. Before they have come there is nothing to save. */
  async saveNotifySettings(changes: NotifyChanges = {}): Promise<boolean> {
    return this.isLoaded && notifySettings().save(changes)
  }

  /** Off, it takes the bookkeeping along. On, the rest stays as it is. */
  async setNotifyEnabled(enable: boolean): Promise<void> {
    await this.change(enable ? { enable } : { enable, every_time: false, daily: { enable: false } })
    const { enable: is_notification_enabled, daily } = this.settings.value
    setUserProperties({ is_notification_enabled, is_remind_granted: daily.enable })
  }

  setEveryTimeNotify = (on: boolean) => this.change({ every_time: on })
  setOwnVaultNotify = (on: boolean) => this.change({ self_vault_store: on })
  setPartnerVaultNotify = (on: boolean) => this.change({ ta_vault_store: on })
  setVaultSavingNotify = (on: boolean) => this.change({ self_vault_store: on, ta_vault_store: on })
  setAutoSaveDeductionNotify = (on: boolean) => this.change({ vault_auto_store: on })
  setCommentNotify = (on: boolean) => this.change({ comment: on })
  setCheckInChallengeNotify = (on: boolean) => this.change({ check_in_challenge: on })
  setBirthdayNotify = (on: boolean) => this.change({ birthday: on })
  setAssistantNotify = (on: boolean) => this.change({ assistant: on })

  /** The main switch; where the phone is against it, only its settings help. */
  async switchNotifications(on: boolean): Promise<void> {
    const isAllowed =
      !on ||
      (await getPushSwitchState()) ||
      (await requestPermission(Permission.notifications)) === PermissionStatus.granted
    if (isAllowed) await this.setNotifyEnabled(on)
    else await openAppSettings()
  }

  /** One kind can't be on alone. */
  switchKind(on: boolean, set: (on: boolean) => unknown): void {
    if (on && !this.settings.value.enable) showToast('请打开消息权限总开关')
    else void set(on)
  }

  async openPermissionGuide(): Promise<void> {
    await appRouter().push('/mine/notify_set/notifySetIosGuide')
    if (isPageRouteCurrent(this.page)) await this.enableNotifySettings()
  }

  /** Shows at once; it goes back when the server refuses it. True when the server has taken it. */
  protected async change(changes: NotifyChanges): Promise<boolean> {
    const saving = this.saveNotifySettings(changes)
    this.show()
    const isSaved = await saving
    this.show()
    // The server may have taken it all the same: only the answer is missing.
    if (!isSaved) await this.loadNotifySettings()
    return isSaved
  }

  private async initNotifySettingsPage(): Promise<void> {
    if (await this.loadNotifySettings()) await this.applyAutoEnable()
  }

  private async applyAutoEnable(): Promise<void> {
    if (!this.options.autoEnablePush || !(await getPushSwitchState())) return
    if (this.options.autoEnableKeeping) await this.enableBookkeepingReminders()
    else if (!this.settings.value.enable) await this.setNotifyEnabled(true)
  }

  private async enableBookkeepingReminders(): Promise<void> {
    await this.change({ enable: true, every_time: true, daily: { enable: true } })
  }

  /** Whoever comes back from the phone's settings finds here what was chosen there. */
  private async enableNotifySettings(): Promise<void> {
    if (!(await this.loadNotifySettings({ enableIfPermitted: true }))) return
    const { enable, every_time, daily } = notifySettings().current
    await this.saveNotifySettings({ enable, every_time, daily: { enable: daily.enable } })
  }

  private followChange(): void {
    this.show()
    // The last of several changes brings the news.
    if (!notifySettings().isSaving) void this.loadNotifySettings()
  }

  private show(): void {
    if (this.isLoaded) this.settings.value = notifySettings().current
  }
}
