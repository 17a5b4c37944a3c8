/** The table of days turns to a page; the first one is 1. */
export class SwitchCheckInEvent {
  constructor(readonly page: number) {}
}

/** Of the videos that make up for a day one more was watched, and others are still to come. */
export class MakeUpVideoWatchedEvent {
  constructor(readonly count: number) {}
}
