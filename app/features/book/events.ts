import { appEventBus } from '../../core/AppEventBus'
import { commonStore } from '../../core/stores'
import { BillChangeEvent } from '../bill/events'

/** Amounts have another symbol. */
export class ChangeCurrencyEvent {}

/** The months of the book begin on another day. */
export class StartDayChangedEvent {}

/** Whatever shows the book is loaded again. */
export function fireDataRefreshEvents(): void {
  appEventBus().fireEvent(new BillChangeEvent())
  appEventBus().fireEvent(new StartDayChangedEvent())
}

/** Takes over the day that holds on the server. Open pages learn of it first, or they would load the former month. */
export function takeStartDay(day: number): void {
  if (day === commonStore().startDay) return
  commonStore().startDay = day
  appEventBus().fireEvent(new StartDayChangedEvent())
  appEventBus().fireEvent(new BillChangeEvent())
}
