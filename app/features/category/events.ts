/** There are new categories to show, whoever has changed them. */
export class BillCategoryDidChangedEvent {}

/** The server's categories have come. */
export class HomeAppConfigDidChangedEvent {}
