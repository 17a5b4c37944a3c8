import { CurrencyModel } from '../../shared/records/category'
import { DayCounter } from './DayCounter'
import { getLogger } from './log'
import { OwnedBox } from './OwnedBox'
import {
  getStoreValue,
  readStoreJsonMap,
  removeStoreValue,
  StoreBox,
  setStoreValue,
  storedText,
} from './StoreBox'
import { single } from './single'

export const defaultCurrency: CurrencyModel = {
  national_flag: '',
  currency_code: '人民币（CNY）',
  currency_symbol: '¥',
}

export class CommonStore extends StoreBox {
  readonly welfareCenterEnterTimesDate = 'welfare_center_enter_times_date'
  /** The bottom tab last shown. Never stored. */
  currentHomeTab = 0
  private readonly readCurrency = whenChanged(this, 'currency_info', () =>
    readStoredRecord(this, 'currency_info', CurrencyModel),
  )

  constructor() {
    super('common.store')
  }

  get currencyInfo(): CurrencyModel {
    return this.readCurrency() ?? defaultCurrency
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

  /** The last period of the cash pool that somebody has seen. */
  lastCashPoolId(userId: number): number {
    return getStoreValue(1, `cash_pool_id_${userId}`, this)
  }

  saveLastCashPoolId(userId: number, id: number): void {
    setStoreValue(id, `cash_pool_id_${userId}`, this)
  }

  /** The cents that lay in it when that person last looked. */
  lastCashPoolAmount(userId: number): number {
    return getStoreValue(0, `cash_pool_amount_${userId}`, this)
  }

  saveLastCashPoolAmount(userId: number, cents: number): void {
    setStoreValue(cents, `cash_pool_amount_${userId}`, this)
  }
}

/** Which bills ask for a comment on the home page, and how often a day. */
export class BillStore extends StoreBox {
  readonly commentRemindLimit = 'comment_remind_total_show_times'
  readonly commentRemindShows = new DayCounter(this, 'comment_remind_date_launch_times_date')
  /** The bill whose card was put away last: it doesn't ask again on the next day. */
  readonly commentRemindDismissed = 'comment_remind_dismissed_flow'

  constructor() {
    super('bill.store')
  }
}

export const commonStore = single(() => new CommonStore())
export const deviceStore = single(() => new StoreBox('device.store'))
export const billStore = single(() => new BillStore())
export const journalsStore = single(() => new OwnedBox('journals.store'))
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

/** Reads anew only after the stored text has changed: a list asks for the same record in each of its rows. */
export function whenChanged<Value>(box: StoreBox, key: string, read: () => Value): () => Value {
  let last: { text: string | null; value: Value } | null = null
  return () => {
    const text = storedText(key, box)
    if (last?.text !== text) last = { text, value: read() }
    return last.value
  }
}
