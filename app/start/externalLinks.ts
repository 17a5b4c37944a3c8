import { flowTypeFromValue } from '../../shared/records/bill'
import { appEventBus } from '../core/AppEventBus'
import { launchSourceService } from '../core/launchSource'
import { getLogger } from '../core/log'
import { pause } from '../core/pause'
import { appRouter } from '../core/router'
import { wholeNumber } from '../core/wholeNumber'
import { userService } from '../features/account/UserService'
import { openBillDetailById } from '../features/bill/detail/openBillDetail'
import { trackManageManualShow } from '../features/bill/entry/trackManageManualShow'
import { openImportWithFile } from '../features/capture/importFile'
import { BottomNavigatorType } from '../features/home/BottomNavigatorType'
import { SwitchHomeTabEvent } from '../features/home/events'
import { openPartnerMatch } from '../features/match/openPartnerMatch'
import { readContentUriFile } from '../host/phoneFiles'
import { overlayService } from '../ui/overlay'
import { categoryNamed, newBillFromLink, reportAutoRecordContent } from './newBillFromLink'

const log = getLogger('AppLog')
const info = (message: string) => log.info(`外部跳转 -> ${message}`)

/** Opens what a link from outside asks for, once the home page is there. */
export async function handleExternalLink(link: string): Promise<void> {
  info(`schema: ${link}`)
  await launchSourceService().launchGate
  launchSourceService().handleLaunchSource(link)
  if (!link || !userService().isLoggedIn()) return info('没登录或者 schema 无效')
  await pause(100)
  if (!userService().isMatched()) {
    overlayService().putAside()
    void openPartnerMatch('外部跳转')
    return info('未匹配')
  }
  if (!URL.canParse(link)) return
  const { protocol, host, searchParams } = new URL(link)
  if (host === 'autosave') await openNewBill(searchParams)
  else if (host === 'bill_detail') await openBill(searchParams)
  else if (host.toLowerCase() === 'appwidget') await openFromWidget(searchParams)
  else if (protocol === 'content:') {
    const file = await readContentUriFile(link)
    overlayService().putAside()
    await openImportWithFile(file)
  } else if (host === 'home') await switchHomeTab(searchParams)
}

/** A sheet that lies open would cover the page. A link that leads nowhere leaves it there, with what was typed in it. */
function openPage(location: string, extra: object): void {
  overlayService().putAside()
  void appRouter().push(location, extra)
}

async function openNewBill(query: URLSearchParams): Promise<void> {
  info('自动记账')
  void reportAutoRecordContent(query)
  await pause(0)
  info('打开记账页')
  openPage('/bill', newBillFromLink(query))
  trackManageManualShow('自动')
}

async function openBill(query: URLSearchParams): Promise<void> {
  info('账单详情')
  const id = wholeNumber(query.get('id')) ?? 0
  if (id <= 0) return info('账单详情参数错误')
  const beforeOpening = () => overlayService().putAside()
  await openBillDetailById(id, { isAutoShowKeyboard: false, beforeOpening })
}

/** The widgets on the phone's home screen: a new bill of one category, or the page of a widget. */
async function openFromWidget(query: URLSearchParams): Promise<void> {
  const [typeId, amountType] = [query.get('typeId'), query.get('typeName')]
  if (typeId !== null && amountType !== null) {
    const [amountTypeId, flowText] = [wholeNumber(typeId), query.get('flowType')]
    if (amountTypeId === null || flowText === null) return
    const flowType = flowTypeFromValue(flowText)
    const type = String(1 - flowType.position)
    // The widget may name a category of an earlier book.
    const extra = { amountTypeId, amountType, type, ...categoryNamed(amountType, flowType) }
    if (amountTypeId > 0) return openQuickBill(extra)
  }
  const [widgetId, size] = [query.get('widgetId'), query.get('size')]
  if (widgetId === null || size === null) return
  info('更新android widget')
  openPage('/mine/appwidget/me', { size, widgetId })
}

async function openQuickBill(extra: object): Promise<void> {
  info('快速记账')
  await pause(50)
  openPage('/bill', extra)
  trackManageManualShow('小组件')
}

async function switchHomeTab(query: URLSearchParams): Promise<void> {
  const tab = BottomNavigatorType.members[wholeNumber(query.get('tab')) ?? 0]
  if (!tab) return
  await pause(1000)
  overlayService().putAside()
  // Another page may lie on top.
  await appRouter().go('/home')
  appEventBus().fireEvent(new SwitchHomeTabEvent(tab))
}
