import { BaseViewModel } from '../../core/BaseViewModel'
import { getStoreValue, setStoreValue } from '../../core/StoreBox'
import { deviceStore } from '../../core/stores'
import { exitApp } from '../../host/exitApp'
import { showToast } from '../../ui/toast'

const key = 'http_proxy'

export class ProxyVM extends BaseViewModel {
  readonly storedProxy = getStoreValue('', key, deviceStore())

  /** It counts from the next start on, so this run ends. */
  saveProxy(address: string): void {
    setStoreValue(address, key, deviceStore())
    showToast('设置成功')
    exitApp()
  }
}
