import { TMMessageBodyType } from '../../../shared/records/message'
import { SavingsPlanGroupsModel, type SavingsPlanModel, WishPlanType } from '../../../shared/records/plan'
import { VaultListModel } from '../../../shared/records/vault'
import { appEventBus } from '../../core/AppEventBus'
import { BaseViewModel } from '../../core/BaseViewModel'
import { Observable } from '../../core/Observable'
import { appRouter } from '../../core/router'
import { apiGet } from '../../net/apiRequest'
import type { NetLoadState } from '../../ui/LoadStatePageScaffold'
import { briefWait, runWithDelayedLoading } from '../../ui/loading'
import { BookFollower } from '../book/BookFollower'
import { ChangeCurrencyEvent } from '../book/events'
import { pushRoute } from '../home/navigation'
import { PlanListChangedEvent } from '../plan/events'
import { loadWishItems } from '../plan/loadWishItems'
import { VaultDetailStoreEvent, VaultEvent } from '../vault/events'
import { openVaultDetail } from '../vault/openVault'
import { StoreVaultEvent, WishRedDotEvent } from './events'
import { WishPondViewModel } from './pond/WishPondViewModel'

const name = 'wishHome'
const { saveChange, wish, vaultChange } = TMMessageBodyType
const unknownPlans = () => SavingsPlanGroupsModel.fromJson({})
/** cents */
const suggestedDeposit = 500

/** The savings tab: what the two wish for, what they save by plan, and their vaults. */
export class WishHomeViewModel extends BaseViewModel {
  readonly pond = new WishPondViewModel()
  readonly planTab = new Observable<WishPlanType>(WishPlanType.cashbox)
  /** Without any group until they are known. */
  readonly planGroups = new Observable(unknownPlans())
  readonly vaultList = new Observable<VaultListModel | null>(null)
  private readonly hasFailed = new Observable(false)

  private readonly planFollower = new BookFollower<SavingsPlanGroupsModel>({
    ask: (options) => apiGet('/api/plans', SavingsPlanGroupsModel, undefined, options),
    concerns: ({ type }) => type === saveChange || type === wish,
    followsBills: false,
    show: (groups) => this.showPlans(groups),
    fail: () => this.fail(),
    forget: () => this.showPlans(unknownPlans()),
  })
  private readonly vaultFollower = new BookFollower<VaultListModel>({
    ask: (options) => apiGet('/api/vaults', VaultListModel, undefined, options),
    concerns: ({ type }) => type === vaultChange,
    followsBills: false,
    show: (vaults) => {
      this.vaultList.value = vaults
    },
    fail: () => this.fail(),
    forget: () => {
      this.vaultList.value = null
    },
  })

  override initViewModel(): void {
    this.watchObservables([this.planTab, this.planGroups, this.vaultList, this.hasFailed])
    const bus = appEventBus()
    this.pond.initViewModel()
    this.keep(
      () => this.pond.disposeViewModel(),
      this.planFollower.follow(),
      this.vaultFollower.follow(),
      bus.subscribeEvent(ChangeCurrencyEvent, this.safeNotifyListeners, `${name}ChangeCurrencyEvent`),
      bus.subscribeEvent(PlanListChangedEvent, (event) => this.returnToPlans(event), `${name}PlanList`),
      bus.subscribeEvent(VaultEvent, () => void this.loadVaults(), `${name}VaultEvent`),
      bus.subscribeEvent(
        StoreVaultEvent,
        ({ action }) => void this.openLatestVault(action),
        `${name}StoreVaultEvent`,
      ),
    )
  }

  /** Those that wait for one of the two stand first. */
  get plans(): readonly SavingsPlanModel[] {
    const { in_confirm, in_progress, finished } = this.planGroups.value
    return [in_confirm, in_progress, finished].flatMap((plans) => plans ?? [])
  }

  get loadState(): NetLoadState {
    if (this.planGroups.value.in_confirm && this.vaultList.hasValue) return 'done'
    return this.hasFailed.value ? 'error' : 'loading'
  }

  refreshWishHome(): Promise<unknown> {
    this.hasFailed.value = false
    return Promise.all([
      this.pond.loadWishes({ isAsked: true }),
      this.planFollower.load({ isAsked: true }),
      this.vaultFollower.load({ isAsked: true }),
      loadWishItems(),
    ])
  }

  private loadVaults(): Promise<boolean> {
    return this.vaultFollower.load()
  }

  private showPlans(groups: SavingsPlanGroupsModel): void {
    this.planGroups.value = groups
    appEventBus().fireEvent(new WishRedDotEvent(groups.in_confirm?.some(({ dot }) => dot) ?? false))
  }

  private fail(): void {
    this.hasFailed.value = true
  }

  private async returnToPlans({ planId }: PlanListChangedEvent): Promise<void> {
    this.planTab.value = WishPlanType.history
    this.pond.scroll.collapsePond()
    const { promptNotificationsForPlan } = await import('../plan/share/shareSavingPlanCard')
    await promptNotificationsForPlan(planId)
  }

  private async openLatestVault(action: StoreVaultEvent['action']): Promise<void> {
    if (!this.vaultList.hasValue) await runWithDelayedLoading(briefWait, () => this.loadVaults())
    const { list, latest_id } = this.vaultList.valueOrNull ?? {}
    const vault = list?.find(({ id }) => id === latest_id)
    if (!vault) return void pushRoute('/home?tab=1')
    // The code of its page may still have to come.
    const end = appRouter().subscribe(() => {
      if (appRouter().top?.state.path !== '/vault/detail') return
      end()
      if (action === 'store') appEventBus().fireEvent(new VaultDetailStoreEvent(suggestedDeposit))
      else void appRouter().push('/vault/plan/create', { id: vault.id })
    })
    // It ends when the page closes, or doesn't open at all.
    void openVaultDetail(vault).then(end)
  }
}
