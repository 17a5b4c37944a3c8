import type { ConnectionMetrics } from '../../shared/connection/ConnectionMetrics'

/** What was measured of a call. Durations are in ms. */
export interface TraceMetrics extends ConnectionMetrics {
  totalDuration?: number
  firstResponseByteDuration?: number
  statusCode?: number
  requestBytes?: number
  responseBytes?: number
}

export const microsNow = () => Math.round((performance.timeOrigin + performance.now()) * 1000)

/** Measures one call from its start to its end. It travels with the request, so that each layer can add to it. */
export class RequestTrace {
  metrics: TraceMetrics = {}

  constructor(
    readonly requestId: string,
    readonly method: string,
    readonly url: string,
    private readonly startMicros: number,
  ) {}

  recordFirstResponseByte(): void {
    this.metrics.firstResponseByteDuration ??= this.passed
  }

  /** What a lower layer has found, such as the phase that failed, is closer to the truth and stays. */
  finishTrace(seen: TraceMetrics): void {
    this.metrics = { ...seen, ...this.metrics, totalDuration: this.passed }
  }

  private get passed(): number {
    return (microsNow() - this.startMicros) / 1000
  }
}
