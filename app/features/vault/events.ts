/** Something about one's vaults has changed: their lists load anew. */
export class VaultEvent {}

/** The vault on the screen was changed from another page. */
export class VaultRefreshEvent {}

/** Asks the vault on the screen for a saving. */
export class VaultDetailStoreEvent {
  constructor(readonly cents: number) {}
}
