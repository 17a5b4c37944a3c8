import { CurrencyModel } from '../../../shared/records/category'
import { appEventBus } from '../../core/AppEventBus'
import { trackEvent } from '../../core/analytics'
import { BaseViewModel } from '../../core/BaseViewModel'
import { Observable } from '../../core/Observable'
import { commonStore } from '../../core/stores'
import { apiGetList, apiPut } from '../../net/apiRequest'
import { showCustomMessageDialog } from '../../ui/dialogs/CustomMessageDialog'
import { whileLoading } from '../../ui/loading'
import { refreshBookSettings } from '../account/bookSettings'
import { BookFollower } from '../book/BookFollower'
import { ChangeCurrencyEvent } from '../book/events'

export class CurrencySettingViewModel extends BaseViewModel {
  readonly current = new Observable<CurrencyModel>(commonStore().currencyInfo)
  readonly currencies = new Observable<CurrencyModel[]>([])
  private readonly list = new BookFollower<CurrencyModel[]>({
    ask: (options) => apiGetList('/api/settings/currencies', CurrencyModel, options),
    show: (currencies) => {
      this.currencies.value = currencies
    },
    forget: null,
    followsBills: false,
  })
  readonly loadState = this.list.loadState

  override initViewModel(): void {
    this.watchObservables([this.current, this.currencies, this.loadState])
    trackEvent('manage_currency_show')
    const show = () => {
      this.current.value = commonStore().currencyInfo
    }
    this.keep(
      this.list.follow(),
      appEventBus().subscribeEvent(ChangeCurrencyEvent, show, 'currencySettingChange'),
    )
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

  loadCurrencyList(): Promise<boolean> {
    return this.list.load({ isAsked: true })
  }
}

/** The amounts stay as they are. */
export function showCurrencyNotice(): void {
  const content = `1、设置为当前币种后，仅更改流水中的币种符号，不会根据汇率计算更改金额。
2、更改币种设置后，将会同步给匹配对象。`
  void showCustomMessageDialog({ title: '币种说明', content, contentAlign: 'left', confirmText: '确定完成' })
}
