import { getLogger } from '../core/log'
import { manifestValue } from '../core/manifest'
import { PackageModule } from '../core/serviceRegistry'
import { host } from './bridge'

export const launchChannelName = 'mx_launch_manage'

/** Takes the links with which other apps and the phone open this one. */
export class LaunchManageModule extends PackageModule {
  constructor(private readonly openLink: (link: string) => unknown) {
    super()
  }

  override async firstStartHook(): Promise<void> {
    const answer = await host.invoke(launchChannelName, 'initOK', { scheme: manifestValue('applink/scheme') })
    getLogger('MXLaunchManage').info(`initOK ${answer}`)
    host.handle(launchChannelName, (method, link) => {
      if (method === 'launchFromURL') void this.openLink(String(link))
      return true
    })
  }
}
