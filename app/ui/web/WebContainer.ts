import { manifestValue } from '../../core/manifest'
import { isWebAddress } from '../../core/webRoute'
import { openUrl } from '../../host/urlLauncher'
import { WebView, type WebViewClient, type WebViewError } from '../../host/web/WebView'
import { containerHandlers, webLog } from './containerHandlers'
import { JsBridge } from './JsBridge'
import type { WebContainerConfig } from './WebContainerConfig'

const mostReloads = 10

/** A web page inside the app, from its opening to its end. */
export class WebContainer {
  readonly view: WebView
  private reloads = 0

  constructor(private readonly config: WebContainerConfig) {
    const bridge = new JsBridge({ ...containerHandlers(config), ...config.handlers })
    const client: WebViewClient = {
      onMessage(text, origin, reply) {
        if (isTrustedOrigin(origin)) void bridge.take(text, reply)
      },
      onConsoleLine: (level, message) => webLog.info(`level:${level}, message:${message}`),
      onLinkTap: (address) => void this.follow(address),
      onPageFinished: () => config.onPageFinished?.(),
      onError: (error) => void this.onError(error),
    }
    this.view = new WebView(client)
    this.view.load({ address: config.url, form: config.form, referer: refererFor(config.url) })
  }

  /** True when the phone's back key went back inside the page. */
  goBack(): boolean {
    return this.config.needPopControl === true && this.view.goBack()
  }

  dispose(): void {
    this.view.dispose()
  }

  private async follow(address: string): Promise<void> {
    if (isWebAddress(address)) this.view.load({ address, referer: refererFor(address) })
    else if (!(await openUrl(address))) this.config.onUnhandledLink?.(address)
  }

  private async onError({ address, type, code, description }: WebViewError): Promise<void> {
    if (address.startsWith('alipay') && (await openUrl(address))) return
    if (type !== 'webContentProcessTerminated') {
      webLog.info(`发生了error：${description};${code};${type}`)
      return
    }
    webLog.info(`网页加载崩溃了：${description};${code};${type}, 重试次数：${this.reloads}`)
    if (this.reloads < mostReloads) {
      this.reloads += 1
      this.view.reload()
      return
    }
    webLog.info('网页加载失败，重试次数达到最大值')
    webLog.info('返回上一层')
    this.config.closePage()
  }
}

/** The token and the person's data go to no other page. */
function isTrustedOrigin(origin: string): boolean {
  return manifestValue('web/trustedOrigins').split(/\s+/).includes(origin)
}

/** The payment page refuses buyers that come from nowhere. */
export function refererFor(address: string): string | undefined {
  return isWebAddress(address) && address.includes(manifestValue('pay/host'))
    ? manifestValue('pay/referer')
    : undefined
}
