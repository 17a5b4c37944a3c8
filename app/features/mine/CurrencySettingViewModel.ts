import type { JsonObject } from '../../../shared/json'
import { CurrencyModel } from '../../../shared/records/category'
import { appEventBus } from '../../core/AppEventBus'
import { trackEvent } from '../../core/analytics'
import { BaseViewModel } from '../../core/BaseViewModel'
import { Observable } from '../../core/Observable'
import { commonStore } from '../../core/stores'
import { apiGet, apiPut } from '../../net/apiRequest'
import { showCustomMessageDialog } from '../../ui/dialogs/CustomMessageDialog'
import type { NetLoadState } from '../../ui/LoadStatePageScaffold'
import { whileLoading } from '../../ui/loading'
import { refreshBookSettings } from '../account/profileSync'
import { ChangeCurrencyEvent } from '../book/events'

export class CurrencySettingViewModel extends BaseViewModel {
  readonly current = new Observable<CurrencyModel>(commonStore().currencyInfo)
  readonly currencies = new Observable<CurrencyModel[]>([])
  readonly loadState = new Observable<NetLoadState>('loading')

  override initViewModel(): void {
    this.watchObservables([this.current, this.currencies, this.loadState])
    trackEvent('manage_currency_show')
    void this.loadCurrencyList()
    const show = () => {
      this.current.value = commonStore().currencyInfo
    }
    this.keep(appEventBus().subscribeEvent(ChangeCurrencyEvent, show, 'currencySettingChange'))
  }

  async chooseCurrency(currency: CurrencyModel): Promise<void> {
    const body = CurrencyModel.toJson(currency)
    const reply = await whileLoading(() => apiPut('/api/settings/currency', body))
    if (!reply.isSuccess) return
    commonStore().saveCurrencyInfo(currency)
    appEventBus().fireEvent(new ChangeCurrencyEvent())
    // An answer that is still on its way may tell the former one.
    void refreshBookSettings()
  }

  async loadCurrencyList(): Promise<void> {
    this.loadState.value = 'loading'
    const list = (await apiGet<JsonObject[]>('/api/settings/currencies')).dataOnSuccess
    if (Array.isArray(list)) this.currencies.value = list.map(CurrencyModel.fromJson)
    this.loadState.value = list ? 'done' : 'error'
  }
}

/** The amounts stay as they are. */
export function showCurrencyNotice(): void {
  const content = `1、设置为当前币种后，仅更改流水中的币种符号，不会根据汇率计算更改金额。
2、更改币种设置后，将会同步给匹配对象。`
  void showCustomMessageDialog({ title: '币种说明', content, contentAlign: 'left', confirmText: '确定完成' })
}
