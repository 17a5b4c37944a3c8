/** How a page comes in and what it covers. */
export interface Route {
  transition: 'push' | 'slideUp' | 'fade'
  /** ms */
  duration: number
  /** The page below shines through. */
  transparent: boolean
}

const feature: Route = { transition: 'push', duration: 300, transparent: false }
const slideUp = (duration: number): Route => ({ transition: 'slideUp', duration, transparent: false })
const overlay: Route = { transition: 'fade', duration: 300, transparent: true }

/** Every location of the app. What a page takes and shows stands in the `pages.ts` of its feature. */
export const routes = {
  '/': feature,

  '/sop_home': feature,
  '/sop_home/sop_recored': feature,
  '/sop_home/sop_bug': feature,
  '/sop_home/sop_comlete': feature,
  '/sop_home/sop_bug_main': feature,
  '/sop_home/web': feature,

  '/debug': feature,
  '/debug/ui': feature,
  '/proxy': feature,

  '/mxlogin': feature,
  '/mxlogin/phoneinput': feature,
  '/mxlogin/codeinput': feature,
  '/mxlogin/account': feature,
  '/mxlogin/bindphone': feature,
  '/mxlogin/bindcode': feature,
  '/mxlogin/privacyweb': feature,
  '/login_page': { ...feature, transition: 'fade' },
  '/contact_customer': feature,

  '/newUser': feature,
  '/user_complete': feature,
  '/assistant_target_guidance': feature,
  '/assistant_exclusive_plan': feature,
  '/pre_guidance': feature,

  '/web': feature,
  '/photo_preview': overlay,
  '/assistant': feature,

  '/home': { ...feature, transition: 'fade' },
  '/home/save_create': feature,
  '/home/save_create/save_create_name': feature,
  '/home/save_create/save_type_select': feature,
  '/home/save_create/save_animation_dialog': feature,
  '/home/multiple': feature,
  '/home/multiple/multiple_result': feature,
  '/home/wish_create': slideUp(500),
  '/home/wish_create/wish_create_cover': overlay,
  '/home/wish_create/wish_plan_state': slideUp(300),
  '/home/wish_create/wish_complete': slideUp(300),
  '/home/save_detail': feature,
  '/home/match_with_tm': feature,
  '/home/notification': feature,
  '/home/match_with_friend': feature,

  '/bill': slideUp(500),
  '/bill/month_detail': feature,
  '/bill/month_budget': feature,
  '/bill/target_setting': feature,
  '/bill/receipt': feature,
  '/bill/auto_record_setting': feature,
  '/bill/auto_record_setting/ios': feature,
  '/bill/bill_category_setting_page': feature,
  '/bill/bill_category_transferdata_page': feature,
  '/bill/bill_category_transferinto_page': feature,
  '/bill/annual': feature,
  '/bill/remark_imgs': overlay,
  '/bill/transcation': feature,
  '/bill/bill_category_budget': slideUp(500),
  '/bill/bill_category_budget_detail': feature,
  '/bill/search': feature,
  '/bill/clear': feature,
  '/bill/select_transaction_details': feature,

  '/mine': feature,
  '/mine/notify_set/notifySetIosGuide': feature,
  '/mine/notify_set/notifySet': feature,
  '/mine/notify_set/act': feature,
  '/mine/notify_set/vault': feature,
  '/mine/notify_set/keep': feature,
  '/mine/currency': feature,
  '/mine/about': feature,
  '/mine/feedback': feature,
  '/mine/more_coupon': feature,
  '/mine/safe': feature,
  '/mine/unbind': feature,
  '/mine/unsubscribe': feature,
  '/mine/userinfo': feature,
  '/mine/friendinfo': feature,
  '/mine/appwidget/detail': feature,
  '/mine/appwidget/me': feature,
  '/mine/appwidget/edit': feature,

  '/timer_bill': feature,
  '/timer_bill/edit': feature,

  '/butler': feature,
  '/butler/butler_v2': feature,
  '/butler/butler_guide_page': feature,
  '/butler/butler_egg_page': feature,
  '/butler/butler_intro_page': feature,
  '/butler/butler_detail_page': feature,
  '/butler/butler_setting_page': feature,
  '/butler/im_setting': feature,

  '/import': feature,
  '/import/select': feature,
  '/import/help': feature,
  '/import/import_result': feature,

  '/journals_calendar': feature,
  '/journals_calendar/status/sign': feature,

  '/export': feature,

  '/vault': feature,
  '/vault/detail': feature,
  '/vault/plan/create': feature,

  '/welfare_center': feature,
  '/welfare_center/earning_history': feature,
  '/welfare_center/my_earning': feature,
  '/welfare_center/divided_bonus_history': feature,

  '/habit_challenge': feature,

  '/report': feature,
  '/report/calendar': feature,
  '/report/analysis_year': feature,
  '/report/analysis_month': feature,
  '/report/analysis_intro': feature,
  '/reportDetails': feature,

  '/asset': feature,
  '/asset/detail': feature,
  '/asset/account_add': feature,
  '/asset/transfer': feature,

  '/history': feature,

  '/activity_commit_record': feature,
  '/point_details': feature,

  '/auto_home_screen': feature,
  '/auto_home_screen/im': feature,
  '/auto_home_screen/bill_detail': feature,
} satisfies Record<string, Route>

export type RoutePath = keyof typeof routes

export function isRoutePath(path: string): path is RoutePath {
  return Object.hasOwn(routes, path)
}
