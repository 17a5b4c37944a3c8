import { appEventBus } from '../../core/AppEventBus'
import { BillChangeEvent } from '../bill/events'

/** Amounts have another symbol. */
export class ChangeCurrencyEvent {}

/** The months of the book begin on another day. */
export class StartDayChangedEvent {}

/** Whatever counts by months has to be loaded again. */
export function fireDataRefreshEvents(): void {
  appEventBus().fireEvent(new BillChangeEvent())
  appEventBus().fireEvent(new StartDayChangedEvent())
}
