import { CurrencyModel } from '../../shared/records/category'
import { getLogger } from './log'
import { getStoreValue, readStoreJsonMap, removeStoreValue, StoreBox, setStoreValue } from './StoreBox'
import { single } from './single'

const defaultCurrency: CurrencyModel = {
  national_flag: '',
  currency_code: '人民币（CNY）',
  currency_symbol: '¥',
}

export class CommonStore extends StoreBox {
  /** The bottom tab last shown. Never stored. */
  currentHomeTab = 0

  constructor() {
    super('common.store')
  }

  get currencyInfo(): CurrencyModel {
    const stored = getStoreValue('', 'currency_info', this)
    return stored
      ? (readStoredRecord(this, 'currency_info', CurrencyModel) ?? defaultCurrency)
      : defaultCurrency
  }

  get currencySymbol(): string {
    return this.currencyInfo.currency_symbol || '¥'
  }

  /** Without a model the default applies again. */
  saveCurrencyInfo(model: CurrencyModel | null): void {
    if (model) setStoreValue(CurrencyModel.toJson(model), 'currency_info', this)
    else removeStoreValue('currency_info', this)
  }

  get startDay(): number {
    return getStoreValue(1, 'start_day', this)
  }

  set startDay(day: number) {
    setStoreValue(day, 'start_day', this)
  }
}

export const commonStore = single(() => new CommonStore())
export const deviceStore = single(() => new StoreBox('device.store'))
export const appConfigBox = single(() => new StoreBox('app_config'))
/** What the phone tells of itself. Only the phone's own side writes it, save for the advertising ids. */
export const deviceInfoBox = single(() => new StoreBox('device_info'))

/** A record kept as JSON text. Nothing stored, and a text that can't be read, both count as none. */
export function readStoredRecord<Value>(
  box: StoreBox,
  key: string,
  type: { fromJson(json: Record<string, unknown>): Value },
): Value | null {
  if (!getStoreValue('', key, box)) return null
  try {
    return type.fromJson(readStoreJsonMap(box, key))
  } catch (error) {
    getLogger('AppLog').warning(
      `"${key}" in "${box.name}" can't be read and counts as nothing stored: ${error}`,
    )
    return null
  }
}
