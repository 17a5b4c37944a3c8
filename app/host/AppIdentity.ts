import { manifestValue } from '../core/manifest'
import { deviceId } from './device'

/** Who writes into the log of the phone. */
export class AppIdentity {
  readonly biz = manifestValue('biz')
  readonly deviceId = deviceId()
  /** The storage that an iPhone lets the app's parts share. */
  readonly iosAppGroup = 'group.app.fenmo'

  /** Told of each line that the phone's own side has written. */
  nativeLogListener(_tag: string, _level: number, _message: string): void {}
}
