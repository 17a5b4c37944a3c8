import type { Api } from '../../core/Api'

export function assistantRoutes(api: Api): void {
  /** The app reports what was done; nothing is counted yet. */
  api.on('PUT', '/api/assistant/daily_task/complete/:task', {}, async () => null)
}
