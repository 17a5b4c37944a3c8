import { manifestValue } from '../core/manifest'
import { getStoreValue } from '../core/StoreBox'
import { deviceInfoBox } from '../core/stores'

/** Who writes into the log of the phone. */
export class AppIdentity {
  readonly biz = manifestValue('biz')
  readonly deviceId = getStoreValue('', 'deviceid', deviceInfoBox())
  /** The storage that an iPhone lets the app's parts share. */
  readonly iosAppGroup = 'group.app.fenmo'

  /** Told of each line that the phone's own side has written. */
  nativeLogListener(_tag: string, _level: number, _message: string): void {}
}
