import { isRoutePath, type RoutePath } from '../../shared/routes'
import { launchSourceService } from '../core/launchSource'
import { appRouter, type FeaturePages, type PageDefinition } from '../core/router'
import { userService } from '../features/account/UserService'
import { installApp } from '../host/installed/installApp'
import { isPrivacyAgreed } from '../host/PrivacyInitCoordinator'
import { rootPage } from './RootPage'
import { startup } from './startup'

const account = () => import('../features/account/pages')
const annualStats = () => import('../features/report/annual/pages')
const assistant = () => import('../features/assistant/detail/pages')
const assistantGuide = () => import('../features/assistant/guide/pages')
const asset = () => import('../features/asset/pages')
const autoBookkeeping = () => import('../features/capture/auto/pages')
const bill = () => import('../features/bill/pages')
const billClearing = () => import('../features/bill/clear/pages')
const billExport = () => import('../features/bill/export/pages')
const billHistory = () => import('../features/bill/history/pages')
const butler = () => import('../features/butler/pages')
const butlerPreview = () => import('../features/butler/preview/pages')
const butlerCare = () => import('../features/butler/care/pages')
const butlerSettings = () => import('../features/butler/settings/pages')
const category = () => import('../features/category/pages')
const billMonth = () => import('../features/bill/month/pages')
const billPictures = () => import('../features/bill/imageRemark/pages')
const billSearch = () => import('../features/bill/search/pages')
const monthTargets = () => import('../features/budget/target/pages')
const receipt = () => import('../features/bill/receipt/pages')
const scheduledBills = () => import('../features/bill/scheduled/pages')
const billFiles = () => import('../features/capture/import/pages')
const budget = () => import('../features/budget/pages')
const challenge = () => import('../features/challenge/pages')
const debug = () => import('../features/debug/pages')
const earnings = () => import('../features/welfare/earnings/pages')
const feedback = () => import('../features/feedback/pages')
const featurePages = () => import('../features/assistant/carousel/pages')
const home = () => import('../features/home/pages')
const journal = () => import('../features/journal/pages')
const match = () => import('../features/match/pages')
const notices = () => import('../features/notice/centre/pages')
const planCreation = () => import('../features/plan/create/pages')
const planDetail = () => import('../features/plan/detail/pages')
const photos = () => import('../ui/photos/pages')
const login = () => import('../features/login/pages')
const mine = () => import('../features/mine/pages')
const notifySettings = () => import('../features/notice/settings/pages')
const planBook = () => import('../features/plan/agree/pages')
const planResult = () => import('../features/plan/result/pages')
const reportCalendar = () => import('../features/report/calendar/pages')
const monthlyReport = () => import('../features/report/monthly/pages')
const screenshots = () => import('../features/capture/screenshots/pages')
const report = () => import('../features/report/pages')
const samples = () => import('../features/samples/pages')
const welfare = () => import('../features/welfare/centre/pages')
const vault = () => import('../features/vault/pages')
const web = () => import('../features/web/pages')
const widget = () => import('../features/widget/pages')
const wish = () => import('../features/wish/pages')

/** The feature that a page belongs to; its code comes when one of its pages is opened. */
const loaders: Record<Exclude<RoutePath, '/'>, () => Promise<{ pages: FeaturePages }>> = {
  '/debug': debug,
  '/debug/ui': samples,
  '/proxy': debug,
  '/login_page': login,
  '/contact_customer': login,
  '/mxlogin': login,
  '/mxlogin/phoneinput': login,
  '/mxlogin/codeinput': login,
  '/mxlogin/account': login,
  '/mxlogin/bindphone': login,
  '/mxlogin/bindcode': login,
  '/mxlogin/privacyweb': login,
  '/sop_home': feedback,
  '/sop_home/sop_recored': feedback,
  '/sop_home/sop_bug': feedback,
  '/sop_home/sop_comlete': feedback,
  '/sop_home/sop_bug_main': feedback,
  '/sop_home/web': feedback,
  '/newUser': account,
  '/user_complete': account,
  '/assistant_target_guidance': assistantGuide,
  '/assistant_exclusive_plan': assistantGuide,
  '/pre_guidance': featurePages,
  '/assistant': assistant,
  '/home': home,
  '/home/notification': notices,
  '/home/multiple': screenshots,
  '/home/multiple/multiple_result': screenshots,
  '/home/save_create/save_animation_dialog': planResult,
  '/home/save_create': planCreation,
  '/home/save_create/save_create_name': planCreation,
  '/home/save_create/save_type_select': planCreation,
  '/home/save_detail': planDetail,
  '/home/match_with_friend': match,
  '/home/match_with_tm': match,
  '/home/wish_create': wish,
  '/home/wish_create/wish_complete': wish,
  '/home/wish_create/wish_create_cover': wish,
  '/home/wish_create/wish_plan_state': planBook,
  '/mine': mine,
  '/mine/about': mine,
  '/mine/currency': mine,
  '/mine/feedback': feedback,
  '/mine/more_coupon': mine,
  '/mine/appwidget/detail': widget,
  '/mine/appwidget/me': widget,
  '/mine/appwidget/edit': widget,
  '/mine/notify_set/notifySet': notifySettings,
  '/mine/notify_set/keep': notifySettings,
  '/mine/notify_set/vault': notifySettings,
  '/mine/notify_set/act': notifySettings,
  '/mine/notify_set/notifySetIosGuide': notifySettings,
  '/mine/userinfo': account,
  '/mine/friendinfo': account,
  '/mine/safe': account,
  '/mine/unbind': match,
  '/mine/unsubscribe': account,
  '/bill': bill,
  '/bill/select_transaction_details': bill,
  '/bill/remark_imgs': billPictures,
  '/bill/auto_record_setting': autoBookkeeping,
  '/bill/auto_record_setting/ios': autoBookkeeping,
  '/bill/bill_category_setting_page': category,
  '/bill/bill_category_transferdata_page': category,
  '/bill/bill_category_transferinto_page': category,
  '/bill/transcation': billMonth,
  '/bill/annual': annualStats,
  '/bill/month_budget': budget,
  '/bill/bill_category_budget': budget,
  '/bill/bill_category_budget_detail': budget,
  '/bill/search': billSearch,
  '/bill/clear': billClearing,
  '/export': billExport,
  '/history': billHistory,
  '/bill/month_detail': monthTargets,
  '/bill/target_setting': monthTargets,
  '/bill/receipt': receipt,
  '/timer_bill': scheduledBills,
  '/timer_bill/edit': scheduledBills,
  '/report': report,
  '/reportDetails': report,
  '/report/calendar': reportCalendar,
  '/report/analysis_intro': monthlyReport,
  '/report/analysis_year': monthlyReport,
  '/report/analysis_month': monthlyReport,
  '/asset': asset,
  '/asset/detail': asset,
  '/asset/account_add': asset,
  '/asset/transfer': asset,
  '/welfare_center/earning_history': earnings,
  '/welfare_center/my_earning': earnings,
  '/activity_commit_record': earnings,
  '/point_details': earnings,
  '/welfare_center': welfare,
  '/welfare_center/divided_bonus_history': welfare,
  '/habit_challenge': challenge,
  '/butler': butler,
  '/butler/butler_v2': butler,
  '/butler/butler_guide_page': butler,
  '/butler/butler_egg_page': butler,
  '/butler/butler_intro_page': butler,
  '/butler/butler_detail_page': butlerCare,
  '/butler/butler_setting_page': butlerSettings,
  '/butler/im_setting': butlerSettings,
  '/auto_home_screen': butlerPreview,
  '/auto_home_screen/im': butlerPreview,
  '/auto_home_screen/bill_detail': butlerPreview,
  '/import': billFiles,
  '/import/select': billFiles,
  '/import/help': billFiles,
  '/import/import_result': billFiles,
  '/journals_calendar': journal,
  '/journals_calendar/status/sign': journal,
  '/web': web,
  '/photo_preview': photos,
  '/vault': vault,
  '/vault/detail': vault,
  '/vault/plan/create': vault,
}

const loaded = new Map<RoutePath, PageDefinition>()

/** At once when the code is there. */
export function loadPage(path: RoutePath): PageDefinition | Promise<PageDefinition> {
  if (path === '/') return rootPage
  const known = loaded.get(path)
  if (known) return known
  return loaders[path]().then(({ pages }) => {
    for (const [location, page] of Object.entries(pages))
      if (isRoutePath(location)) loaded.set(location, page)
    const page = loaded.get(path)
    if (!page) throw new Error(`nobody has made the page ${path}`)
    return page
  })
}

/** It is drawn behind the start picture, with its bills. */
export async function prepareHomePage(): Promise<void> {
  const page = await loadPage('/home')
  const isNext = !startup.done && isPrivacyAgreed() && userService().isLoggedIn()
  if (isNext) appRouter().prepare('/home', page)
}

/**
 * While the start picture shows comes the code of the page behind it. Once that rests the phone installs the app, and
 * has the pages of the first taps ready.
 */
export async function preloadPages(): Promise<void> {
  const first = userService().isLoggedIn() ? [home] : [featurePages, login, account, match, home]
  for (const load of first) load().catch(() => {})
  await launchSourceService().homeRests
  await installApp()
  for (const load of [bill, billMonth]) load().catch(() => {})
}
