import { single } from '../../core/single'

const smallestStep = 10

/** Times of records: each later than the one before, whatever happens to the clock of the phone. */
export class AnalysisClock {
  private readonly startedAt = Date.now()
  private readonly start = performance.now()
  private last = 0

  nowMillis(): number {
    const now = Math.trunc(this.startedAt + performance.now() - this.start)
    this.last = Math.max(now, this.last + smallestStep)
    return this.last
  }
}

export const analysisClock = single(() => new AnalysisClock())
