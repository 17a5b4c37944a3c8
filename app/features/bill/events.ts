/** Bills were saved, changed or deleted on this phone. */
export class BillChangeEvent {}

/** The editor saved a bill. */
export class BillSaveEvent {}
