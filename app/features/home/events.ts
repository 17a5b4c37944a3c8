import type { FlowType } from '../../../shared/records/bill'
import type { BottomNavigatorType } from './BottomNavigatorType'

/** Asks for another tab. */
export class SwitchHomeTabEvent {
  constructor(
    readonly tab: BottomNavigatorType,
    readonly flowType?: FlowType,
  ) {}
}

/** Another tab is shown now. */
export class HomeTabChangedEvent {
  constructor(readonly tab: BottomNavigatorType) {}
}

/** The shown month should be loaded again; the month stays. */
export class HomeMonthBillRefreshEvent {}
