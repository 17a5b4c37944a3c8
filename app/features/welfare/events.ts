/** Cash has left: balances are smaller now. */
export class WithdrawSuccessEvent {}
