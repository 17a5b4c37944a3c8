/** Leads back to the plans, of which this one has just been made. */
export class PlanListChangedEvent {
  constructor(readonly planId: number | null) {}
}
