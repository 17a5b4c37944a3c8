import { generateCompactUuid } from '../../shared/records/message'

/** Names of calls whose answers may get lost: made again under the same name, a call counts once. */
export class RequestIds {
  private readonly unanswered = new Map<string, string>()

  /** The same name for the same thing, until an answer has come. */
  idFor(thing: string): string {
    const id = this.unanswered.get(thing) ?? generateCompactUuid()
    this.unanswered.set(thing, id)
    return id
  }

  /** A refusal is an answer too. */
  noteAnswer(thing: string): void {
    this.unanswered.delete(thing)
  }

  forgetAll(): void {
    this.unanswered.clear()
  }
}
