import { FlowOcrResult, hasReadBills } from '../../../shared/records/capture'
import { appRouter } from '../../core/router'
import { apiGet } from '../../net/apiRequest'
import { briefWait, runWithDelayedLoading } from '../../ui/loading'
import { userService } from '../account/UserService'
import { openPartnerMatch } from '../match/openPartnerMatch'

/** Whether bills that were read from screenshots wait to be looked at. */
export async function areReadBillsWaiting(): Promise<boolean> {
  const result = (await apiGet('/api/flow_ocr', FlowOcrResult)).dataOnSuccess
  return result !== null && hasReadBills(result)
}

/**
 * Bills from pictures of other apps' lists, or what was read from them already. `from` names the place that asked,
 * and `resultFrom` where its result is opened from.
 */
export async function openScreenshotEntry(from: string, resultFrom = '首页'): Promise<void> {
  if (!userService().isMatched()) return openPartnerMatch(from)
  const areWaiting = await runWithDelayedLoading(briefWait, areReadBillsWaiting)
  if (!areWaiting) return void appRouter().push('/home/multiple', { from })
  const { multipleBillService } = await import('./MultipleBillService')
  await multipleBillService().openMultiBillResultPage(resultFrom)
}
