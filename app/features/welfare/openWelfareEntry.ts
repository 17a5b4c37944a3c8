import { WelfareHomeV2Model } from '../../../shared/records/welfare'
import { appRouter } from '../../core/router'
import { getStoreValue, setStoreValue } from '../../core/StoreBox'
import { commonStore } from '../../core/stores'
import { apiGet } from '../../net/apiRequest'
import { briefWait, runWithDelayedLoading } from '../../ui/loading'
import { userService } from '../account/UserService'

/** To the welfare centre while there is something to share or nobody has seen it, later to what was earned. */
export async function openWelfareEntry(): Promise<void> {
  const ask = () => apiGet('/api/reward/v2/homepage', WelfareHomeV2Model)
  const home = (await runWithDelayedLoading(briefWait, ask)).dataOnSuccess
  const isPoolOpen = (home?.cash_pool.countdown ?? 0) > 0
  const wasEntered = `is_entered_welfare_${userService().currentUserId() ?? 0}`
  if (!isPoolOpen && getStoreValue(false, wasEntered, commonStore())) {
    await appRouter().push('/welfare_center/my_earning')
    return
  }
  const closed = appRouter().push('/welfare_center', { from: '我的-常用功能' })
  if (!isPoolOpen) setStoreValue(true, wasEntered, commonStore())
  await closed
}
