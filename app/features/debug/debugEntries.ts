import { parseDate } from '../../../shared/dates'
import { BillTabType, FlowType } from '../../../shared/records/bill'
import type { RoutePath } from '../../../shared/routes'
import { forgetAbTestGroups } from '../../core/abTests'
import { getLogger } from '../../core/log'
import { manifestValue } from '../../core/manifest'
import { appRouter } from '../../core/router'
import { clearStoreBox, StoreBox, setStoreValue } from '../../core/StoreBox'
import { commonStore, deviceStore } from '../../core/stores'
import { toWebRoute, type WebPageArgs } from '../../core/webRoute'
import { selectWidgetComponent } from '../../host/appWidgets'
import { exitApp } from '../../host/exitApp'
import { locationService } from '../../host/LocationService'
import { Permission, requestPermission } from '../../host/permissions'
import { getPushSwitchState } from '../../host/push'
import { canOpenUrl, openUrl } from '../../host/urlLauncher'
import { showQueuedDialog } from '../../ui/dialogs/SmartDialogManager'
import { dismissOverlay } from '../../ui/overlay'
import { showSecondsDateTimePicker } from '../../ui/pickers/SecondsDateTimeSelectDialog'
import { keyboardInputTag, showKeyboardInputSheet } from '../../ui/sheets/KeyboardInputSheet'
import { showToast } from '../../ui/toast'
import { ADScenarioEnum } from '../ad/ADScenarioEnum'
import { adHelper } from '../ad/AdHelper'
import { showFeedAd } from '../ad/showFeedAd'
import { showHomeInterstitialAd } from '../ad/showHomeInterstitialAd'
import { showRewardedAd } from '../ad/showRewardedAd'
import { openDayTransactions } from '../bill/month/openDayTransactions'
import { butlerService } from '../butler/ButlerService'
import { showAiChatGuideDialog } from '../butler/conversation/AiChatGuideDialog'
import { showOcrGuideDialog } from '../capture/screenshots/OcrGuideDialog'
import { openCategoryDataTransfer, openCategorySettings } from '../category/openCategorySettings'
import { showRatingPrompt } from '../feedback/RatingPromptDialog'
import { showHomeKeepDayDialog } from '../home/dialogs/HomeKeepDayDialog'
import { showHomeVaultDialog } from '../home/dialogs/HomeVaultDialog'
import { pushRoute } from '../home/navigation'
import { showNotificationDialog } from '../notice/prompts/NotificationDialog'
import { openSavingsPlan } from '../plan/savingsPlans'
import { showFewBillsDialog } from '../report/monthly/FewBillsDialog'
import { monthlyReportPages } from '../report/monthly/reportAnalysis'
import { showOpenVaultConfirmDialog } from '../vault/OpenVaultConfirmDialog'
import { AlipayAuthService } from '../welfare/earnings/AlipayAuthService'
import { sampleSubmissions } from './samples'

const open = (path: RoutePath, extra?: unknown) => () => appRouter().push(path, extra)
const openButler = (path: RoutePath) => () => {
  butlerService()
  return appRouter().push(path)
}
const webPage = (page: string) => `${manifestValue('web/url')}/index.html${page}`
const openWeb = (page: string) => () => {
  const extra: WebPageArgs = { url: webPage(page), needPopControl: false }
  return appRouter().push('/web', extra)
}

/** Behind it the list shows the sample pictures. */
export const entryBeforePhotos = '安利活动提交记录'

/** Ways to pages and states that are hard to reach, in the order of the list. */
export const debugEntries: [label: string, run: () => unknown][] = [
  ['任务积分首页', openWeb('?mxredirect=/#/task_points')],
  [
    '时分秒时间选择器',
    () => showSecondsDateTimePicker(parseDate('2025-05-15'), new Date().getFullYear() + 1),
  ],
  ['定位权限', () => locationService().requestLocationPermission()],
  ['new_map_test', openWeb('?mxredirect=/#/')],
  ['信息流广告', showFeedAd],
  ['自动评论配置', open('/auto_home_screen')],
  ['分瓜记录', open('/welfare_center/divided_bonus_history')],
  ['报表-攒钱Tab', () => pushRoute('/home?tab=3&flowType=1')],
  ['报表', () => pushRoute('/bill/transcation')],
  ['报表-日历-攒钱Tab', () => pushRoute('/report/calendar?flowType=2')],
  ['专属计划', open('/assistant_exclusive_plan')],
  ['web页面', () => appRouter().push(toWebRoute(webPage('?mxredirect=/activity/nationalDay')))],
  ['新网赚福利中心', open('/welfare_center')],
  ['收益记录', open('/welfare_center/earning_history')],
  ['我的收益', open('/welfare_center/my_earning')],
  ['小助手目标引导', open('/assistant_target_guidance')],
  ['通知弹窗', () => showNotificationDialog('🔔️第一时间收到对方的评论提醒！', '开启通知权限')],
  ['系统通知权限', askForNotifications],
  ['AI聊天', open('/butler/butler_v2')],
  ['创建小金库', open('/vault')],
  ['自定义登录页面', open('/login_page')],
  ['存钱计划-首页小管家气泡消息', butlerService],
  ['存钱计划详情', () => openSavingsPlan(668)],
  ['记账类目设置页', () => openCategorySettings(BillTabType.expense, '')],
  ['记账类目数据转移页', () => openCategoryDataTransfer(-100)],
  ['记账转入类目页', open('/bill/bill_category_transferinto_page', { typeId: -100 })],
  ['ad', () => showRewardedAd(adHelper().rewardedWelfareScene, ADScenarioEnum.welfareSign)],
  ['插屏AD', () => showHomeInterstitialAd(adHelper().interstitialHomeScene)],
  ['清除AB测试缓存', clearExperiments],
  ['小管家安利', openWeb('?mxredirect=/#/housekeeper')],
  ['返回首页', () => appRouter().go('/home')],
  ['AI锐评h5', openWeb('?mxredirect=/#/ai_reviews')],
  ['下载h5', openWeb('?mxredirect=/promotion&key=debug&source=task')],
  ['test', openWeb('?mxredirect=/#/activity/childrenDay')],
  ['活动积分明细', open('/point_details')],
  [entryBeforePhotos, open('/activity_commit_record', { dataList: sampleSubmissions })],
  ['小管家引导页', openButler('/butler/butler_guide_page')],
  ['2.0.1支出收入', () => openDayTransactions('2025-02-07', FlowType.expense)],
  ['小管家破壳页', openButler('/butler/butler_egg_page')],
  ['小管家破壳页', openButler('/butler/butler_egg_page')],
  ['重制本地记账次数', () => setStoreValue(0, 'create_item_bill_time', commonStore())],
  ['小管家详情页', openButler('/butler/butler_detail_page')],
  ['小管家设置页', openButler('/butler/butler_setting_page')],
  ['好评弹窗', showRatingPrompt],
  ['小票', open('/bill/receipt')],
  ['小票某个日期的', open('/bill/receipt', '2024-09-17')],
  ['抓包设置', open('/proxy')],
  ['清除代理', clearProxy],
  ['安利活动', openWeb('?mxredirect=/#/home')],
  ['小管家安利', openWeb('?mxredirect=/#/housekeeper')],
  ['导入账单列表', open('/import/import_result')],
  ['创建心愿', open('/home/wish_create')],
  ['开启心愿', open('/home/wish_create/wish_plan_state')],
  ['开始存钱链路', open('/home/wish_create/wish_plan_state')],
  ['直接返回-small', () => selectWidgetComponent(-1)],
  ['直接返回-middle', () => selectWidgetComponent(6)],
  ['打卡日历', open('/journals_calendar')],
  ['首页通知', open('/home/notification')],
  ['前置引导页面', open('/pre_guidance')],
  ['截图记账引导弹窗', () => showQueuedDialog(showOcrGuideDialog)],
  ['AI聊天引导弹窗', () => showQueuedDialog(showAiChatGuideDialog)],
  ['截图记账引导', showFewBillsDialog],
  ['AI月报', openMonthlyReport],
  ['清除本地数据', clearLocalData],
  ['小金库跳转', openTypedLink],
  ['小助手详情页', open('/assistant')],
  ['小金库详情页', open('/vault/detail', { id: 1 })],
  ['确认开启小金库弹窗', confirmOpenVault],
  ['小金库上新弹窗', announceVaults],
  ['每日记账反馈弹窗', () => showHomeKeepDayDialog(99)],
  ['支付宝授权测试', bindPaymentAccount],
  ['组件样例', open('/debug/ui')],
]

async function bindPaymentAccount(): Promise<void> {
  showToast((await new AlipayAuthService().startAlipayAuth()) ? '授权成功' : '授权失败')
}

function openMonthlyReport(): Promise<void> {
  monthlyReportPages().areOpen = true
  return appRouter().push('/report/analysis_month')
}

async function askForNotifications(): Promise<void> {
  if (!(await getPushSwitchState())) await requestPermission(Permission.notifications)
}

/** Over the home page, which has the tab that the dialog flies into. */
async function confirmOpenVault(): Promise<void> {
  showToast((await showOpenVaultConfirmDialog()) ? '确认' : '取消')
}

async function announceVaults(): Promise<void> {
  await appRouter().go('/home')
  await showHomeVaultDialog()
  setStoreValue(false, 'feature.vault.new.tips', deviceStore())
}

function clearExperiments(): void {
  forgetAbTestGroups()
  clearStoreBox(new StoreBox('mx_ab_experiments'))
  showToast('已清除，建议重启App后再测试。')
}

function clearProxy(): void {
  setStoreValue('', 'http_proxy', deviceStore())
  exitApp()
}

function clearLocalData(): void {
  clearStoreBox(deviceStore())
  clearStoreBox(commonStore())
}

function openTypedLink(): void {
  void showKeyboardInputSheet({
    hintText: '输入Link',
    maxLength: 6000,
    async onSubmit(link) {
      if (await openUrl(link)) return dismissOverlay(keyboardInputTag)
      getLogger('AppLog').info('跳转失败')
      if (await canOpenUrl(link)) showToast('小金库创建失败')
    },
  })
}
