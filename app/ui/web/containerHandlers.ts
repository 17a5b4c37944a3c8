import { isJsonObject, type JsonObject, readJsonString } from '../../../shared/json'
import { trackCmgoEvent } from '../../core/analytics'
import { getLogger } from '../../core/log'
import type { AppRouter } from '../../core/router'
import { deviceInfoMap } from '../../host/device'
import { openUrl } from '../../host/urlLauncher'
import type { JsHandlers } from './JsBridge'
import type { WebContainerConfig } from './WebContainerConfig'

export const webLog = getLogger('[MxWebLog]')

/** What every web page can ask of the container that shows it. */
export function containerHandlers(config: WebContainerConfig): JsHandlers {
  const { userToken = '', apiBaseUrl = '', extraData = {}, router } = config
  return {
    mxLog(params) {
      webLog.info(readJsonString(params, 'msg'))
      return {}
    },
    exit() {
      config.closePage()
      return {}
    },
    ...(router && routerHandlers(router)),
    getUserToken: () => ({ data: userToken }),
    getHttpBaseUrl: () => ({ data: apiBaseUrl }),
    getExtryData: () => ({ data: extraData }),
    getDeviceInfo: () => ({ data: deviceInfoMap() }),
    appAnalysisReport(params) {
      const event = readJsonString(params, 'event')
      if (!event) return undefined
      trackCmgoEvent(event, isJsonObject(params.args) ? params.args : undefined)
      return {}
    },
    async launchOutApp(params) {
      const url = readJsonString(params, 'url')
      if (!url) return undefined
      return { msg: (await openUrl(url)) ? 'success' : '未找到应用' }
    },
  }
}

function routerHandlers(router: AppRouter): JsHandlers {
  const move = (open: (path: string, extra: unknown) => unknown) => (params: JsonObject) => {
    if (Object.keys(params).length === 0) return undefined
    void open(readJsonString(params, 'path'), params.extra)
    return {}
  }
  return {
    pop() {
      router.pop()
      return {}
    },
    push: move((path, extra) => router.push(path, extra)),
    go: move((path, extra) => router.go(path, extra)),
  }
}
