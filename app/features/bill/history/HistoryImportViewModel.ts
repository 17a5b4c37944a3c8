import { HistorySelectRangeType } from '../../../../shared/records/billChoices'
import { MatchHistoryListModel, type MatchHistoryModel } from '../../../../shared/records/matchHistory'
import { appEventBus } from '../../../core/AppEventBus'
import { trackEvent } from '../../../core/analytics'
import { BaseViewModel } from '../../../core/BaseViewModel'
import { Observable } from '../../../core/Observable'
import { ObservableList } from '../../../core/ObservableList'
import { commonStore } from '../../../core/stores'
import { apiGet, apiPost, type RequestOptions } from '../../../net/apiRequest'
import { showCustomMessageDialog } from '../../../ui/dialogs/CustomMessageDialog'
import type { NetLoadState } from '../../../ui/LoadStatePageScaffold'
import { whileLoading } from '../../../ui/loading'
import { ShowReultTypeEnum, showResultToast } from '../../../ui/resultToast'
import { showToast } from '../../../ui/toast'
import { userService } from '../../account/UserService'
import { maybeShowRatingPrompt } from '../../feedback/ratingPrompt'
import { BillChangeEvent } from '../events'
import { HistoryRangeSelectedEvent } from './HistoryRangeSelectedEvent'

const { me, other, match } = HistorySelectRangeType

function flowCountForRange({ range, ...history }: MatchHistoryModel): number {
  if (range === me) return history.self_count ?? 0
  if (range === other) return history.ta_count ?? 0
  return (range === match ? history.both_count : history.total_count) ?? 0
}

/** None for the bills of all. */
function amountUserForRange({ range, self_id, ta_id }: MatchHistoryModel): number | null {
  if (range === me) return self_id ?? 0
  if (range === other) return ta_id ?? 0
  return range === match ? -1 : null
}

/** No rate is known: the amounts would mean something else in the present book. */
export const isInOtherCurrency = ({ currency_code }: MatchHistoryModel): boolean =>
  currency_code !== null && currency_code !== commonStore().currencyInfo.currency_code

/** Brings the bills of an earlier pairing into the present book. */
export class HistoryImportViewModel extends BaseViewModel {
  readonly loadState = new Observable<NetLoadState>('loading')
  readonly histories = new ObservableList<MatchHistoryModel>()
  /** Of the one that is shown. */
  readonly index = new Observable(0)

  override initViewModel(): void {
    this.watchObservables([this.loadState, this.histories, this.index])
    const choose = ({ range }: HistoryRangeSelectedEvent) => this.chooseRange(range)
    this.keep(appEventBus().subscribeEvent(HistoryRangeSelectedEvent, choose, 'historyHomeSelectedTypeEvent'))
    void this.loadMatchHistories()
    trackEvent('his_data_show')
  }

  get flowCount(): number {
    const history = this.histories.items[this.index.value]
    return history ? flowCountForRange(history) : 0
  }

  async loadMatchHistories(options?: RequestOptions): Promise<void> {
    this.loadState.value = 'loading'
    const reply = await apiGet('/api/flows/history', MatchHistoryListModel, undefined, options)
    const { histories } = reply.dataOnSuccess ?? {}
    if (histories) this.histories.replaceObservableList(histories)
    this.loadState.value = histories ? 'done' : 'error'
  }

  selectHistoryRange(index: number): void {
    this.index.value = index
  }

  async onHistoryImportTap(): Promise<void> {
    trackEvent('his_data_import_ck')
    if (!userService().isMatched()) return showToast('请先进行匹配')
    if (this.flowCount === 0) return showToast('暂无历史流水数据')
    await this.startHistoryRestore(this.histories.at(this.index.value))
  }

  private chooseRange(range: HistorySelectRangeType): void {
    const index = this.index.value
    this.histories.setItemAt(index, { ...this.histories.at(index), range })
  }

  private async startHistoryRestore(history: MatchHistoryModel): Promise<void> {
    const isConfirmed = await showCustomMessageDialog({
      title: '确认导入选中的账单数据？',
      ...(isInOtherCurrency(history) && {
        content: `这些账单是${history.currency_code}，导入后金额不会换算。`,
      }),
      confirmText: '开始导入',
      buttons: 'both',
    })
    if (!isConfirmed) return
    const { isSuccess, data } = await whileLoading(() => postHistoryImport(history), '恢复导入中')
    if (!isSuccess) return showResultToast(ShowReultTypeEnum.failed, '导入失败 请重试')
    if (data?.count === 0) return showToast('这些账单已经在账本里啦')
    showResultToast(ShowReultTypeEnum.succeed, '导入成功')
    maybeShowRatingPrompt()
  }
}

/** What shows the book loads anew behind the sign of waiting. */
async function postHistoryImport(history: MatchHistoryModel) {
  const body = { amount_user: amountUserForRange(history), match_id: history.match_id }
  const reply = await apiPost('/api/flows/history', body)
  if (reply.isSuccess) appEventBus().fireEvent(new BillChangeEvent())
  return reply
}
