import { single } from '../core/single'
import { host } from './bridge'

/** The installed package, as the phone knows it. */
export interface AppInfo {
  appName: string
  packageName: string
  version: string
  buildNumber: string
}

/** Asked once; it can't change while the app runs. */
export const loadAppInfo = single(() => host.invoke<AppInfo>('package_info', 'get'))
