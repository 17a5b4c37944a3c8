import type { ButlerInfo } from '../../../shared/records/butler'

// Whoever shows the butler as it is follows `butlerStateStream` of `ButlerService`, not these events.

/** With `refreshTab` the butler's page moves on to its new phase. */
export class ButlerChangedEvent {
  constructor(
    readonly butlerInfo: ButlerInfo,
    readonly refreshTab = false,
  ) {}
}

/** The state was loaded anew, or there is none any more. */
export class ButlerRefreshEvent {}

export class ButlerRedDotEvent {
  constructor(
    readonly satietyDot: boolean,
    readonly moodDot: boolean,
  ) {}
}

/** A meter was raised: "+" and by how much. */
export class RewardStateEvent {
  constructor(
    readonly rewardKind: 'mood' | 'satiety',
    readonly rewardText: string,
  ) {}
}
