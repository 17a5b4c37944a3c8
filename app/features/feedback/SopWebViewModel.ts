import { BaseViewModel } from '../../core/BaseViewModel'
import { appRouter } from '../../core/router'
import { packageText } from '../../core/texts/packageTexts'
import { showToast } from '../../ui/toast'
import { WebContainer } from '../../ui/web/WebContainer'

interface WebPage {
  url: string
  title: string
  /** Sent along, by POST. */
  form?: Record<string, string>
}

/** A web page that asks nothing of the app. */
export class SopWebViewModel extends BaseViewModel {
  /** None without an address. */
  readonly container: WebContainer | null

  constructor(readonly page: WebPage) {
    super()
    const { url, form } = page
    this.container = url
      ? new WebContainer({
          url,
          form,
          onUnhandledLink: (address) =>
            address.startsWith('about:blank') || showToast(packageText('mx_sop', 'sopNotFindApp')),
          closePage: () => appRouter().popPageOf(this),
        })
      : null
    this.keep(() => this.container?.dispose())
  }
}
