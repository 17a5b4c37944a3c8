import type { BelongType, FlowType } from '../../../shared/records/bill'
import type { CalenderType } from '../../../shared/records/billChoices'
import type { BottomNavigatorType } from './BottomNavigatorType'

/** Asks for another tab; the others say what the reports show there. */
export class SwitchHomeTabEvent {
  constructor(
    readonly tab: BottomNavigatorType,
    readonly flowType?: FlowType,
    readonly calenderType?: CalenderType,
    /** A day of the period. */
    readonly dateText?: string,
  ) {}
}

/** The reports have come into view, on wish with another period or kind of bill. */
export class RefreshChartDataEvent {
  constructor(
    readonly flowType?: FlowType,
    readonly calenderType?: CalenderType,
    readonly dateText?: string,
  ) {}
}

/** Another tab is shown now. */
export class HomeTabChangedEvent {
  constructor(readonly tab: BottomNavigatorType) {}
}

/** The shown month should be loaded again; the month stays. */
export class HomeMonthBillRefreshEvent {}

/** A card at the bottom of the home page has come or gone. */
export class WidgetVisibilityEvent {
  constructor(
    readonly name: string,
    readonly visible: boolean,
  ) {}
}

/** Asks the month cards to move to that one, as a swipe does or as a tap on an arrow. */
export class HomeCardScrollEvent {
  constructor(
    readonly target: BelongType,
    readonly isSwipe: boolean,
    readonly isBackward: boolean,
  ) {}
}

/** The month cards begin to move to that one. */
export class HomeCardSwitchEvent {
  constructor(readonly target: BelongType) {}
}
