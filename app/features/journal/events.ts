/** The day's wallet status was noted on this phone. */
export class RefreshJournalsEvent {}
