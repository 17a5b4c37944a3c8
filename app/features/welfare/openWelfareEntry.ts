import { WelfareHomeV2Model } from '../../../shared/records/welfare'
import { appRouter } from '../../core/router'
import { getStoreValue, setStoreValue } from '../../core/StoreBox'
import { commonStore } from '../../core/stores'
import { apiGet } from '../../net/apiRequest'
import { whileWaitingLong } from '../../ui/loading'
import { userService } from '../account/UserService'

/** This way has led the person to the welfare centre while there was nothing to share. */
const sawItClosed = () => `is_entered_welfare_${userService().currentUserId() ?? 0}`

/** To the welfare centre while there is something to share or nobody has seen it, later to what was earned. */
export async function openWelfareEntry(): Promise<void> {
  const isOpen = await whileWaitingLong(isPoolOpen)
  // The person hasn't waited for it.
  if (isOpen === undefined) return
  const key = sawItClosed()
  if (!isOpen && getStoreValue(false, key, commonStore()))
    return void appRouter().push('/welfare_center/my_earning')
  void appRouter().push('/welfare_center', { from: '我的-常用功能' })
  if (!isOpen) setStoreValue(true, key, commonStore())
}

async function isPoolOpen(): Promise<boolean> {
  const home = (await apiGet('/api/reward/v2/homepage', WelfareHomeV2Model)).dataOnSuccess
  return (home?.cash_pool.countdown ?? 0) > 0
}
