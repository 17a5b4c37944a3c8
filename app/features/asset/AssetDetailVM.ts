import type { BookMonth } from '../../../shared/months'
import { formatPlaceholders } from '../../../shared/placeholders'
import {
  AssetAccountModel,
  type AssetDayFlowsModel,
  AssetDetailModel,
  type AssetFlowItemModel,
} from '../../../shared/records/asset'
import { BillFlowModel, DailyFlowGroupModel } from '../../../shared/records/bill'
import { AssetDetailTypeEnum } from '../../../shared/records/billChoices'
import { appEventBus } from '../../core/AppEventBus'
import { trackEvent } from '../../core/analytics'
import { BaseViewModel } from '../../core/BaseViewModel'
import { Observable } from '../../core/Observable'
import { ObservableList } from '../../core/ObservableList'
import { appRouter } from '../../core/router'
import { apiDelete, apiGet } from '../../net/apiRequest'
import { closeGonePage } from '../../ui/closeGonePage'
import { showCustomMessageDialog } from '../../ui/dialogs/CustomMessageDialog'
import type { NetLoadState } from '../../ui/LoadStatePageScaffold'
import { whileLoading } from '../../ui/loading'
import { showAssetActionSheet } from '../../ui/sheets/showAssetActionSheet'
import { trackManageManualShow } from '../bill/entry/trackManageManualShow'
import { BillChangeEvent } from '../bill/events'
import { BookFollower } from '../book/BookFollower'
import { bookMonthLabel, followThisMonth, pickBookMonth, thisBookMonth } from '../book/bookMonths'
import { loadLatestAsset } from './latestAsset'

const trackAssetAccountClick = (name: string) => trackEvent('asset_account_ck', { ck_function_name: name })

/** One account, and what has moved it in a month. */
export class AssetDetailVM extends BaseViewModel {
  readonly account: Observable<AssetAccountModel>
  /** Of what is shown. */
  readonly month = new Observable<BookMonth>(thisBookMonth())
  readonly dayGroups = new ObservableList<DailyFlowGroupModel>()
  readonly loadState: Observable<NetLoadState>
  private wantedMonth = this.month.value
  private readonly history: BookFollower<AssetDetailModel>

  constructor(private readonly initialAccount: AssetAccountModel) {
    super()
    const { id } = initialAccount
    this.account = new Observable(initialAccount)
    this.history = new BookFollower<AssetDetailModel>(
      {
        question: () => (id ? bookMonthLabel(this.wantedMonth) : null),
        ask: (options) => apiGet('/api/asset', AssetDetailModel, { id, ...this.wantedMonth }, options),
        show: (detail) => this.showMonth(detail),
        gone: (why) => closeGonePage(this, why),
        forget: null,
      },
      !id,
    )
    this.loadState = this.history.loadState
  }

  override initViewModel(): void {
    this.watchObservables([this.account, this.month, this.dayGroups, this.loadState])
    this.keep(
      // Before the follower, which loads then.
      followThisMonth(
        () => this.wantedMonth,
        (month) => {
          this.wantedMonth = month
        },
      ),
      this.history.follow(),
    )
    trackEvent('asset_account_show')
  }

  get monthIncome(): number {
    return this.dayGroups.items.reduce((sum, { income }) => sum + income, 0)
  }

  get monthExpense(): number {
    return this.dayGroups.items.reduce((sum, { expense }) => sum + expense, 0)
  }

  retry(): Promise<boolean> {
    return this.history.load({ isAsked: true })
  }

  pickAssetMonth(): Promise<void> {
    trackAssetAccountClick('时间')
    return pickBookMonth(this.month.value, (month) => void this.applyAssetMonth(month))
  }

  /** The month that is shown stays when the picked one doesn't come. */
  async applyAssetMonth(month: BookMonth): Promise<void> {
    this.wantedMonth = month
    await whileLoading(() => this.history.load({ isAsked: true }))
    if (this.wantedMonth === month) this.wantedMonth = this.month.value
  }

  showActions(): void {
    trackAssetAccountClick('操作栏')
    showAssetActionSheet({
      onEdit: () => this.editAssetAccount(),
      onDelete: () => this.confirmDeleteAssetAccount(),
    })
  }

  openAssetTransfer(): void {
    trackAssetAccountClick('转账')
    void appRouter().push('/asset/transfer', { defaultTurnOutAccount: this.account.value })
  }

  openAssetBillEditor(): void {
    trackManageManualShow('资产账户')
    trackAssetAccountClick('记一笔')
    const { id, name, icon } = this.account.value
    void appRouter().push('/bill', {
      linkedAccout: name,
      linkedAccountId: id,
      linkedAccountIcon: icon,
      needPop: true,
    })
  }

  private editAssetAccount(): void {
    const item = AssetAccountModel.toJson(this.account.value)
    void appRouter().push('/asset/account_add', { item, from: '资产管理-编辑账户' })
  }

  private async confirmDeleteAssetAccount(): Promise<void> {
    const confirmed = await showCustomMessageDialog({
      title: '是否确认删除此账户？',
      content: '删除此账户后，该账户下关联的账单流水数据仍会保留。',
      buttons: 'both',
    })
    if (!confirmed) return
    const path = formatPlaceholders('/api/asset/%1', [this.initialAccount.id ?? 0])
    await whileLoading(() => apiDelete(path))
    // Also after a failure: when only the answer was lost, the account is gone all the same.
    void loadLatestAsset()
    appRouter().popPageOf(this)
    appEventBus().fireEvent(new BillChangeEvent())
  }

  /** Name and figures change together. What has come without all of its entries changes neither. */
  private showMonth({ asset, list }: AssetDetailModel): void {
    if (!asset) return
    this.account.value = asset
    if (list && !list.every(isWholeDay)) return
    this.month.value = this.wantedMonth
    this.dayGroups.replaceObservableList(
      (list ?? []).map(({ date, income, expense, list }) => ({
        ...DailyFlowGroupModel.fromJson({ date, income, expense }),
        list: (list ?? []).map(assetFlowToBill),
      })),
    )
  }
}

const isWholeDay = ({ list }: AssetDayFlowsModel) =>
  list?.every(({ type, flow }) => type !== AssetDetailTypeEnum.flow || flow) ?? false

/** An entry as the lists of bills show it. */
export function assetFlowToBill({ type, flow, record, transfer }: AssetFlowItemModel): BillFlowModel {
  const entry = type === AssetDetailTypeEnum.balanceChange ? record : transfer
  if (type === AssetDetailTypeEnum.flow && flow) return flow
  if (!type || !entry) return BillFlowModel.fromJson({})
  return BillFlowModel.fromJson({
    ...record,
    id: entry.id,
    amount: entry.amount,
    amount_type: type === AssetDetailTypeEnum.transfer ? transfer?.remark || '资产转账' : '余额调整',
    amount_type_icon: entry.icon,
    amount_user: entry.user_id,
    action_uid: entry.user_id,
    flow_type: type.value,
  })
}
