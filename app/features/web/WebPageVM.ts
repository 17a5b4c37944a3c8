import { BaseViewModel } from '../../core/BaseViewModel'
import { manifestValue } from '../../core/manifest'
import { appRouter } from '../../core/router'
import { dismissLoadingDialog } from '../../ui/loading'
import { showToast } from '../../ui/toast'
import { WebContainer } from '../../ui/web/WebContainer'
import { currentLoginToken } from '../account/LoginAuthStore'
import { userService } from '../account/UserService'
import { pageHandlers } from './pageHandlers'
import { dismissPageLoading } from './pageLoading'
import { stampedAddress, type WebPageArguments } from './webPageArguments'

export class WebPageVM extends BaseViewModel {
  readonly container: WebContainer

  constructor(readonly page: WebPageArguments) {
    super()
    const { path, form, needPopControl, isOpenRouter } = page
    this.container = new WebContainer({
      url: stampedAddress(path, Date.now()),
      form,
      handlers: pageHandlers,
      router: isOpenRouter ? appRouter() : null,
      userToken: currentLoginToken(),
      apiBaseUrl: manifestValue('api/url'),
      extraData: {
        cmgoBaseUrl: manifestValue('api/cmgoUrl'),
        uid: userService().currentUserId() ?? '',
        friendUid: userService().getFriendInfo()?.id ?? '',
      },
      needPopControl,
      onPageFinished() {
        dismissLoadingDialog()
        dismissPageLoading()
      },
      onUnhandledLink: (address) => address.startsWith('about:blank') || showToast('未找到应用'),
      closePage: () => appRouter().popPageOf(this),
    })
    this.keep(() => this.container.dispose(), dismissPageLoading)
  }

  override onSystemBack(): boolean {
    return this.container.goBack()
  }
}
