/** What opening a connection tells of it. Durations are in ms. */
export interface ConnectionMetrics {
  remoteIp?: string
  dnsDuration?: number
  connectDuration?: number
  tlsDuration?: number
  reusedConn?: boolean
  error?: string
  /** Where it failed: "dns", "connect", "tls", or a phase of the call itself. */
  errorPhase?: string
}
