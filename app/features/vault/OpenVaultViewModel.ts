import { formatPlaceholders } from '../../../shared/placeholders'
import type { PlanCoverModel } from '../../../shared/records/plan'
import {
  VaultDetailModel,
  VaultPermission,
  VaultPlayPeriod,
  VaultPlayWay,
} from '../../../shared/records/vault'
import { appEventBus } from '../../core/AppEventBus'
import { trackEvent } from '../../core/analytics'
import { FilledForm } from '../../core/FilledForm'
import { Observable } from '../../core/Observable'
import { ObservableList } from '../../core/ObservableList'
import { appRouter } from '../../core/router'
import { apiGet, apiPost, apiPut } from '../../net/apiRequest'
import { closeGonePage } from '../../ui/closeGonePage'
import { whileLoading } from '../../ui/loading'
import { dismissOverlay } from '../../ui/overlay'
import { keyboardInputTag, showKeyboardInputSheet } from '../../ui/sheets/KeyboardInputSheet'
import { showToast } from '../../ui/toast'
import { defaultPlanCover } from '../plan/defaultPlanCover'
import { loadPlanCovers } from '../plan/loadPlanCovers'
import { pickCoverOrPhoto } from '../plan/pickCoverOrPhoto'
import { AlipayViewModel } from './AlipayViewModel'
import { VaultEvent, VaultRefreshEvent } from './events'
import { showOpenVaultConfirmDialog } from './OpenVaultConfirmDialog'
import { vaultIsGone } from './openVault'
import { showVaultPermissionDialog } from './VaultPermissionDialog'
import { centsOfText, usualPlanAmount, usualPlanName, vaultPlanTimes } from './vaultPlans'

const longestName = 8

/** Opens a vault, together with its first automatic plan, or changes name and cover of one. */
export class OpenVaultViewModel extends AlipayViewModel {
  readonly permissionLabels = VaultPermission.members.map(({ label }) => label)
  readonly vaultName = new Observable('')
  readonly permissionLabel = new Observable<string>(VaultPermission.personal.label)
  readonly covers = new ObservableList<PlanCoverModel>()
  readonly coverUrl: Observable<string>
  /** The first plan, which comes with a new vault. */
  readonly planName = new Observable('')
  readonly planAmountText = new Observable('')
  readonly planWay = new Observable<VaultPlayWay>(VaultPlayWay.daily)
  readonly planPeriod = new Observable<VaultPlayPeriod>(VaultPlayPeriod.year)
  private readonly form: FilledForm
  /** The server's values have come. Until then the page doesn't know what it would save. */
  private isLoaded = false

  /** Without an id it opens a new one. `from` names the place that led here. */
  constructor(
    private readonly vaultId: number | null,
    private readonly from: string,
  ) {
    super()
    this.coverUrl = new Observable(vaultId === null ? defaultPlanCover() : '')
    this.form = new FilledForm([this.vaultName, this.permissionLabel, this.coverUrl])
  }

  override initViewModel(): void {
    const { vaultName, permissionLabel, covers, coverUrl, planName } = this
    this.watchObservables([vaultName, permissionLabel, covers, coverUrl, planName])
    trackEvent('xjk_built_show', this.from ? { from: this.from } : {})
    void this.loadCovers()
    void this.loadVaultDetail()
  }

  get vaultDisplayName(): string {
    return this.vaultName.value || '啾朵口袋小金库'
  }

  get vaultPlanName(): string {
    return this.planName.value || usualPlanName
  }

  get vaultPlanAmountText(): string {
    return this.planAmountText.value || usualPlanAmount()
  }

  get buttonLabel(): string {
    return this.vaultId === null ? '立即开启' : '保存'
  }

  override get isHalfFilled(): boolean {
    return this.form.isChanged
  }

  async onOpenVaultButton(): Promise<void> {
    if (this.vaultId !== null) await this.updateVault(this.vaultId)
    else if (await showOpenVaultConfirmDialog()) await this.openVault()
  }

  editVaultName(): void {
    void showKeyboardInputSheet({
      hintText: '请输入',
      maxLength: longestName,
      initialText: this.vaultName.value,
      onSubmit: (text) => {
        const name = text.trim()
        if (name === '') return
        this.vaultName.value = name
        dismissOverlay(keyboardInputTag)
      },
    })
  }

  async pickVaultPermission(): Promise<void> {
    const label = await showVaultPermissionDialog(this.permissionLabel.value, this.permissionLabels)
    if (label) this.permissionLabel.value = label
  }

  async pickVaultCover(): Promise<void> {
    const url = await pickCoverOrPhoto(this.covers, this.coverUrl.value)
    if (url) this.coverUrl.value = url
  }

  /** The usual cover may be none of them any more. One that somebody has chosen stays. */
  private async loadCovers(): Promise<void> {
    await loadPlanCovers(this.covers)
    const shown = this.coverUrl.value
    const [first] = this.covers.items
    const isOffered = this.covers.items.some(({ url }) => url === shown)
    if (!first?.url || isOffered || shown !== defaultPlanCover()) return
    const { isChanged } = this.form
    this.coverUrl.value = first.url
    if (!isChanged) this.form.begin()
  }

  private async loadVaultDetail(): Promise<void> {
    if (this.vaultId === null) return
    const path = formatPlaceholders('/api/vault/%1', [this.vaultId])
    const reply = await whileLoading(() => apiGet(path, VaultDetailModel, undefined, { isAsked: true }))
    if (reply.code === 404) return closeGonePage(this, vaultIsGone)
    if (!reply.dataOnSuccess || reply.isKept) return
    const vault = reply.dataOnSuccess
    this.vaultName.value = vault.name
    this.coverUrl.value = vault.cover
    this.form.begin()
    this.isLoaded = true
  }

  private async openVault(): Promise<void> {
    const amount = centsOfText(this.vaultPlanAmountText)
    if (amount < 1) return
    const way = this.planWay.value
    const vault = {
      cover: this.coverUrl.value,
      name: this.vaultDisplayName,
      vault_type: VaultPermission.members.find(({ label }) => label === this.permissionLabel.value)?.number,
      fund_plan: {
        amount,
        calendar_type: way.value,
        name: this.vaultPlanName,
        plan_type: 1,
        plan_times: vaultPlanTimes(this.planPeriod.value, way),
      },
    }
    const isAsked = await this.confirmInAlipay(() => apiPost('/api/vault', vault), {
      failure: '创建失败，请重试',
      statusPath: '/api/status/vault/create/%1',
      onSuccess: (id) => {
        showToast('创建成功')
        appEventBus().fireEvent(new VaultEvent())
        appRouter().popPageOf(this, true)
        setTimeout(() => void appRouter().push('/vault/detail', { id }), 300)
      },
    })
    if (isAsked) this.form.begin()
  }

  private async updateVault(id: number): Promise<void> {
    if (!this.isLoaded) return this.loadVaultDetail()
    const body = { cover: this.coverUrl.value, name: this.vaultDisplayName }
    const reply = await whileLoading(() => apiPut(formatPlaceholders('/api/vault/%1', [id]), body))
    if (reply.code === 404) closeGonePage(this)
    if (!reply.isSuccess) return
    showToast('小金库更新成功')
    appRouter().popPageOf(this, true)
    appEventBus().fireEvent(new VaultRefreshEvent())
    appEventBus().fireEvent(new VaultEvent())
  }
}
