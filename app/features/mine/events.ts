/** Asks for the sheet in which the day is chosen on which months begin; the mine tab shows it. */
export class HomeStartDayEvent {}
