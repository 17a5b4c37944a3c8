import { AssistantDailyTasks } from '../../../shared/dailyTasks'
import { formatPlaceholders } from '../../../shared/placeholders'
import { type TMMessage, TMMessageBodyType } from '../../../shared/records/message'
import { VaultDetailModel, type VaultModel, VaultRecordListModel } from '../../../shared/records/vault'
import { appEventBus } from '../../core/AppEventBus'
import { centsOfYuan, yuanText } from '../../core/amounts'
import { trackEvent } from '../../core/analytics'
import { Observable } from '../../core/Observable'
import { appRouter } from '../../core/router'
import { apiDelete, apiGet, apiPost } from '../../net/apiRequest'
import { closeGonePage } from '../../ui/closeGonePage'
import { showCustomMessageDialog } from '../../ui/dialogs/CustomMessageDialog'
import { whileLoading } from '../../ui/loading'
import { showToast } from '../../ui/toast'
import { userService } from '../account/UserService'
import { completeAssistantDailyTask } from '../assistant/dailyTasks'
import { BookFollower } from '../book/BookFollower'
import { imService } from '../chat/IMService'
import { AlipayViewModel } from './AlipayViewModel'
import { VaultDetailStoreEvent, VaultEvent, VaultRefreshEvent } from './events'
import { vaultIsGone } from './openVault'
import { showVaultCalculatorDialog } from './VaultCalculatorDialog'
import { mostPerSaving } from './vaultPlans'

const name = 'VaultDetailViewModel'

/** What the two ways of moving money by hand say. */
const movements = {
  store: {
    title: '小金库手动攒钱',
    tooLittle: '攒入金额不能小于 0 哦~',
    tooMuch: '单日攒入金额最多2万元',
    failure: '攒入失败，请重试',
  },
  withdraw: {
    title: '小金库手动取钱',
    tooLittle: '取出金额不能小于 0 哦~',
    tooMuch: '单日取出金额最多2万元',
    failure: '转出失败，请重试',
  },
}

const whatVaultsFollow = {
  concerns: ({ type }: TMMessage) => type === TMMessageBodyType.vaultChange,
  followsBills: false,
}

/** What is known of a vault before it has loaded. */
type GivenVault = Pick<VaultModel, 'id'> & { [Key in keyof VaultModel]: VaultModel[Key] | null }

/** One vault: what lies in it, and what its owner can do with it. The money itself is moved in Alipay. */
export class VaultDetailViewModel extends AlipayViewModel {
  readonly vaultId: number
  readonly vaultDetail = new Observable<VaultDetailModel | null>(null)
  readonly records = new Observable<VaultRecordListModel | null>(null)
  readonly accountDetailsExpanded = new Observable(true)

  private readonly follower = new BookFollower<VaultDetailModel>({
    ask: (options) => apiGet(this.path(), VaultDetailModel, undefined, options),
    ...whatVaultsFollow,
    show: (vault) => this.showVault(vault),
    gone: () => this.leaveClosedVault(),
    // Of a former partner nothing shows any more.
    forget: () => !this.isOwnVault && closeGonePage(this),
  })
  private readonly recordsFollower = new BookFollower<VaultRecordListModel>({
    ask: (options) => apiGet(`${this.path()}/records`, VaultRecordListModel, undefined, options),
    ...whatVaultsFollow,
    show: (records) => {
      this.records.value = records
    },
    forget: null,
  })

  constructor(private readonly given: GivenVault) {
    super()
    this.vaultId = given.id
  }

  override initViewModel(): void {
    this.watchObservables([this.vaultDetail, this.records, this.accountDetailsExpanded])
    trackEvent('xjk_details_show')
    const bus = appEventBus()
    this.keep(
      this.follower.follow(),
      this.recordsFollower.follow(),
      bus.subscribeEvent(VaultRefreshEvent, () => this.loadVaultDetail(), `${name}VaultRefreshEvent`),
      bus.subscribeEvent(
        VaultDetailStoreEvent,
        ({ cents }) => this.openVaultDepositDialog(cents),
        `${name}VaultDetailStoreEvent`,
      ),
      imService().addMessageHandler((message) => this.onVaultChangeMessage(message), name),
    )
    void completeAssistantDailyTask(AssistantDailyTasks.lookVault)
  }

  get name(): string {
    return this.vaultDetail.valueOrNull?.name ?? this.given.name ?? ''
  }

  get cover(): string {
    return this.vaultDetail.valueOrNull?.cover ?? this.given.cover ?? ''
  }

  /** cents; none until it is known */
  get balance(): number | null {
    return this.vaultDetail.valueOrNull?.balance ?? this.given.balance
  }

  get ownerId(): number | null {
    return this.vaultDetail.valueOrNull?.user_id ?? this.given.user_id
  }

  get isOwnVault(): boolean {
    return userService().isCurrentUserId(this.ownerId)
  }

  async loadVaultDetail(isAsked = false): Promise<void> {
    void this.loadVaultRecords()
    await this.follower.load({ isAsked })
  }

  loadVaultRecords(): Promise<boolean> {
    return this.recordsFollower.load()
  }

  async refreshVaultWithLoading(): Promise<void> {
    await whileLoading(() => this.loadVaultDetail(true)).catch(() => showToast('刷新失败，请重试'))
  }

  openVaultDepositDialog(cents?: number): Promise<void> {
    trackEvent('xjk_details_save_ck')
    return this.askAndMove('store', cents)
  }

  openVaultWithdrawDialog(cents?: number): Promise<void> {
    trackEvent('xjk_details_save_ck')
    return this.askAndMove('withdraw', cents)
  }

  /** Asks for the amount first, which may be given. */
  private async askAndMove(way: keyof typeof movements, cents?: number): Promise<void> {
    const { title, tooLittle, tooMuch, failure } = movements[way]
    const yuan = await showVaultCalculatorDialog(title, cents === undefined ? '' : yuanText(cents))
    if (yuan === undefined) return
    if (yuan <= 0) return showToast(tooLittle)
    if (yuan > mostPerSaving) return showToast(tooMuch)
    const amount = centsOfYuan(yuan)
    let isAnswered = true
    const asking = this.openAlipay(async () => {
      const reply = await apiPost(`/api/vault/${way}`, { amount, vault_id: this.vaultId })
      isAnswered = reply.isAnswered
      return reply
    }, failure)
    if (way === 'store') trackEvent('budget_manage', { amount })
    await asking
    // What was typed needn't be typed again.
    if (!isAnswered && !this.disposed) await this.askAndMove(way, amount)
  }

  async openVaultAccountDetails(): Promise<void> {
    trackEvent('xjk_details_account_ck')
    const path = formatPlaceholders('/api/vault/detail/%1', [this.vaultId])
    await this.openAlipay(() => apiGet(path, null, undefined, { isAsked: true }), '获取信息失败，请重试')
  }

  editVault(): void {
    void appRouter().push('/vault', { id: this.vaultId, from: '小金库详情' })
  }

  async deleteVault(): Promise<void> {
    const isSure = await showCustomMessageDialog({
      title: '确认注销金库？',
      content: '注销金库需同步删除对应的支付宝小荷包存款账户以及历史存款明细。',
      confirmText: '确定',
      buttons: 'both',
    })
    if (!isSure) return
    await this.confirmInAlipay(() => apiDelete(this.path()), {
      failure: '删除失败，请重试',
      statusPath: '/api/status/vault/delete/%1',
      id: this.vaultId,
      onSuccess: () => this.leaveClosedVault(),
    })
  }

  openVaultPlanCreate(): void {
    void appRouter().push('/vault/plan/create', { id: this.vaultId })
    trackEvent('saveplan_built_ck')
  }

  async deleteVaultPlan(planId: number): Promise<void> {
    const isSure = await showCustomMessageDialog({
      title: '确认删除攒钱计划？',
      content: '删除攒钱计划后，支付宝小荷包账户将不会再自动转入资金。',
      confirmText: '确定',
      buttons: 'both',
    })
    if (!isSure) return
    const reply = await whileLoading(() => apiDelete(formatPlaceholders('/api/vault/plan/%1', [planId])))
    if (!reply.isSuccess) return
    showToast('删除成功')
    await this.loadVaultDetail()
  }

  private readonly path = () => formatPlaceholders('/api/vault/%1', [this.vaultId])

  private showVault(vault: VaultDetailModel): void {
    this.vaultDetail.value = vault
    if (vault.error_msg) showToast(vault.error_msg)
    appEventBus().fireEvent(new VaultEvent())
  }

  /** Also when the partner has closed it, or Alipay confirms it after nobody waits any more. */
  private leaveClosedVault(): void {
    showToast(this.isOwnVault ? '删除成功' : vaultIsGone)
    appEventBus().fireEvent(new VaultEvent())
    if (this.isOwnVault) void appRouter().go('/home')
    else appRouter().popPageOf(this)
  }

  private onVaultChangeMessage(message: TMMessage): void {
    const { user_id = 0, vault_id, msg = '' } = message.bodyOf('vaultChange') ?? {}
    if (vault_id === this.vaultId && userService().isCurrentUserId(user_id)) showToast(msg)
  }
}
