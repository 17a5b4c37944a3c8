import { isJsonObject, type JsonObject, readJsonList, readJsonString } from '../../../shared/json'
import { trackEvent } from '../../core/analytics'
import { manifestValue } from '../../core/manifest'
import { appRouter } from '../../core/router'
import { toWebRoute } from '../../core/webRoute'
import { copyText, deviceInfoMap, readClipboard } from '../../host/device'
import { uploadFile } from '../../net/uploadFile'
import { whileWaiting } from '../../ui/loading'
import { pickAlbumImages } from '../../ui/photos/album'
import { showToast } from '../../ui/toast'
import type { JsHandlers } from '../../ui/web/JsBridge'
import { userService } from '../account/UserService'
import { ADScenarioEnum } from '../ad/ADScenarioEnum'
import { openButlerEntry } from '../butler/openButlerEntry'
import { askForText } from './askForText'
import { deviceHandlers } from './deviceHandlers'
import { isLowerVersion } from './isLowerVersion'
import { dismissPageLoading, showPageLoading } from './pageLoading'
import { startPointTask, watchVideo } from './pointTasks'

/** What a web page can ask of the app, besides what every container does. */
export const pageHandlers: JsHandlers = {
  ...deviceHandlers,
  async getClipboard() {
    const data = await readClipboard()
    if (!data) showToast('请前往对应平台复制链接')
    return { data }
  },
  async setClipboard(params) {
    if (await copyText(readJsonString(params, 'text'))) showToast(requiredText(params, 'successMsg'))
    return {}
  },
  errorToast(params) {
    showToast(requiredText(params, 'msg'))
    return {}
  },
  showToast(params) {
    showToast(requiredText(params, 'text'))
    return {}
  },
  showLoading() {
    showPageLoading()
    return {}
  },
  dismissLoading() {
    dismissPageLoading()
    return {}
  },
  async showKeyboard() {
    const msg = await askForText()
    return msg === undefined ? undefined : { msg }
  },

  async selectImage() {
    const [picked] = await pickAlbumImages()
    if (!picked) return undefined
    const stored = await whileWaiting(() => uploadFile(picked.file))
    return stored && { url: stored.url }
  },
  saveImgByScreenshot() {
    showToast('图片正在保存中...')
    return undefined
  },
  /** Pages still send it; nothing is left to do. */
  setImage: () => undefined,

  toPointDetailPage: () => open('/point_details'),
  toActivityCommitRecordPage: (params) =>
    open('/activity_commit_record', { dataList: readJsonList(params, 'dataList') }),
  toPointTaskHelper: () => open(toWebRoute(`${manifestValue('web/url')}/index.html?mxredirect=/points_help`)),
  toWebUrl: (params) => open(toWebRoute(readJsonString(params, 'url'))),
  toAIChatPage() {
    if (!userService().isMatched()) {
      showToast('请先匹配用户')
      return undefined
    }
    trackEvent('al_screenshot_ck')
    void openButlerEntry(true)
    return {}
  },
  toAdWatch: () => watchVideo(ADScenarioEnum.pointSign),
  pointTaskTodo: startPointTask,

  appAnalysisTrack(params) {
    const event = readJsonString(params, 'event')
    if (!event) return undefined
    trackEvent(event, isJsonObject(params.args) ? params.args : undefined)
    return {}
  },
  judgeVersion: (params) => ({
    isLower: isLowerVersion(String(deviceInfoMap().appv ?? ''), readJsonString(params, 'version')),
  }),
}

/** The page is answered at once, not when the other page closes. */
function open(location: string, extra?: unknown): JsonObject {
  void appRouter().push(location, extra)
  return {}
}

/** Without it a message can't be carried out. */
function requiredText(params: JsonObject, key: string): string {
  const value = params[key]
  if (typeof value !== 'string') throw new TypeError(`"${key}" is missing or no text`)
  return value
}
