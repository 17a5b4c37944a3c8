import { getLogger } from '../core/log'
import { lookupService, PackageModule } from '../core/serviceRegistry'
import { host } from './bridge'

export const launchChannelName = 'mx_launch_manage'

/** What becomes of links from outside. The app registers one. */
export abstract class LaunchHostAdapter {
  /** With which the app's own links begin. */
  abstract scheme: string
  abstract openLink(link: string): unknown
}

/** Takes the links with which other apps and the phone open this one. */
export class LaunchManageModule extends PackageModule {
  override async firstStartHook(): Promise<void> {
    const adapter = lookupService(LaunchHostAdapter)
    const answer = await host.invoke(launchChannelName, 'initOK', { scheme: adapter.scheme })
    getLogger('MXLaunchManage').info(`initOK ${answer}`)
    host.handle(launchChannelName, (method, link) => {
      if (method === 'launchFromURL') void adapter.openLink(String(link))
      return true
    })
  }
}
