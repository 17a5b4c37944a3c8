import { trackEvent } from '../../../core/analytics'

export const trackImportBillAction = (action_import: string, import_source: string) =>
  trackEvent('manage_import_bill', { action_import, import_source })

export const trackImportBillResult = (action_result: string, import_source: string) =>
  trackEvent('manage_import_bill', { action_result, import_source })
