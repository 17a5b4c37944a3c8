/** The chat has changed on its own: its newest messages are loaded again. */
export class ImRefreshEvent {}
