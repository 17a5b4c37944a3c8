import type { Source } from './Observable'

/** Knows whether somebody has changed what these show. */
export class FilledForm {
  private begun: string

  constructor(private readonly fields: readonly Source[]) {
    this.begun = this.shown
  }

  get isChanged(): boolean {
    return this.shown !== this.begun
  }

  /** What they show now came from the server. */
  begin(): void {
    this.begun = this.shown
  }

  private get shown(): string {
    return JSON.stringify(this.fields.map((field) => field.getSnapshot()))
  }
}
