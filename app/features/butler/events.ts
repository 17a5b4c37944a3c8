import type { ButlerInfo } from '../../../shared/records/butler'

/** With `refreshTab` the pages that show the butler by its phase move on. */
export class ButlerChangedEvent {
  constructor(
    readonly butlerInfo: ButlerInfo,
    readonly refreshTab = false,
  ) {}
}

/** It was loaded anew, or there is none any more. */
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
