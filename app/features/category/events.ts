/** The categories were changed on this phone. */
export class BillCategoryDidChangedEvent {}

/** The server's categories have come. */
export class HomeAppConfigDidChangedEvent {}
