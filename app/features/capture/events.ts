/** Bills from screenshots have come or gone. */
export class OcrEvent {
  constructor(readonly refreshed: boolean) {}
}

/** Other screenshots should be chosen. */
export class RePullEvent {}
