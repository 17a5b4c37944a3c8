import type { BillFlowModel } from '../../../shared/records/bill'
import type { BubbleFrom } from './talk/BubbleFrom'

export interface BillChange {
  /** Another window has saved something, or an answer was lost: it need not be a bill. */
  mayBeAnything?: boolean
  /** As the server has it now. */
  saved?: BillFlowModel | null
  /** The book didn't have it before. */
  isNew?: boolean
  deletedId?: number
}

/** Bills were saved, changed or deleted on this phone. */
export class BillChangeEvent {
  constructor(readonly change: BillChange = {}) {}
}

/** The editor saved a bill. */
export class BillSaveEvent {}

/** An emoji was picked for a bill that is shown in this place. */
export class AddEmojiEvent {
  constructor(
    /** Another one is to be picked instead. */
    readonly opensPicker: boolean,
    readonly emoji: string,
    readonly billId: number,
    readonly place: BubbleFrom,
  ) {}
}

/** An emoji was picked on the home page's card of a new comment. */
export class BottomCardAddEmojiEvent {
  constructor(
    readonly emoji: string,
    readonly billId: number,
  ) {}
}

/** The server has told of something new about this bill: its page loads the emojis anew. */
export class HomeBillRefreshEvent {
  constructor(readonly billId: number) {}
}

/** Shares a picture of the receipt on the screen. */
export class HomeReceiptRefreshEvent {}

/** Opens the newest bill of the month that the home page shows. */
export class BillDetailRefreshEvent {}

/** What is new about the bills was looked at. */
export class UpdateNewCommentsStatusEvent {}

/** Somebody is looking at a bill: the home page needn't point at its comments any more. */
export class DismissBillCommentRemindEvent {}
