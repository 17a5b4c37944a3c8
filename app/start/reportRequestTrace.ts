import { appAnalysis } from '../host/analytics/AppAnalysis'
import type { RequestTrace } from '../net/RequestTrace'

const openingPhases = ['dns', 'connect', 'tls']

/** Tells the analytics how long a call took, and where it failed. */
export function reportRequestTrace({ requestId, method, url, metrics }: RequestTrace): void {
  const { dnsDuration, connectDuration, tlsDuration, errorPhase = '' } = metrics
  const isNew = [dnsDuration, connectDuration, tlsDuration].some((duration) => duration !== undefined)
  const parameters = {
    request_id: requestId,
    method,
    url,
    total_duration: Math.trunc(metrics.totalDuration ?? 0),
    dns_duration: Math.trunc(dnsDuration ?? 0),
    connect_duration: Math.trunc(connectDuration ?? 0),
    tls_duration: Math.trunc(tlsDuration ?? 0),
    remote_ip: metrics.remoteIp ?? '',
    status_code: metrics.statusCode ?? 0,
    error: metrics.error ?? '',
    error_phase: errorPhase,
    reused_conn: !isNew && !openingPhases.includes(errorPhase),
    ttfb: Math.trunc(metrics.firstResponseByteDuration ?? 0),
    request_bytes: metrics.requestBytes ?? 0,
    response_bytes: metrics.responseBytes ?? 0,
  }
  appAnalysis().trackDirectEvent({ name: 'http_request_event', parameters })
}
