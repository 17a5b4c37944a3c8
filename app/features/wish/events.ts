/** Whether a savings plan waits for the user to confirm it. */
export class WishRedDotEvent {
  constructor(readonly isShown: boolean) {}
}

/** Leads to the vault that was touched last, and there to a plan or a deposit. */
export class StoreVaultEvent {
  constructor(readonly action: 'create_vault_plan' | 'store') {}
}

/** Here, not on the partner's phone. */
export class WishCreatedEvent {}
export class WishCompletedEvent {}
