import { getStoreValue } from '../core/StoreBox'
import { lookupService, PackageModule } from '../core/serviceRegistry'
import { appConfigBox } from '../core/stores'
import { loadAppInfo } from './appInfo'
import { host } from './bridge'
import { deviceIdService } from './DeviceIdService'
import { guarded } from './PrivacyInitCoordinator'
import { syncOaid } from './syncOaid'

/** The id under which an earlier install knew this phone. */
export class DeviceIdHolder {
  readonly deviceId = getStoreValue('', 'device_id', appConfigBox())
}

/** Has the phone tell what it is before any other module starts. */
export class DeviceInfoModule extends PackageModule {
  override prepare(): Promise<void> {
    return syncDeviceIdentity()
  }
}

/** Always ends, and the app starts whatever fails here. */
async function syncDeviceIdentity(): Promise<void> {
  await guarded('package information', loadAppInfo)
  await guarded('advertising ids', syncOaid)
  await guarded('device facts', syncDeviceInfo)
  deviceIdService().deviceInfoIsReady()
}

function syncDeviceInfo(): Promise<unknown> {
  const oldDeviceId = lookupService(DeviceIdHolder).deviceId
  return host.invoke('mx_base_deviceinfo', 'syncDeviceInfo', { oldDeviceId, defaultChannel: '' })
}
