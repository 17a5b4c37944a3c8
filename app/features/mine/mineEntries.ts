import { ScheduledBillListReply } from '../../../shared/records/scheduledBill'
import type { RoutePath } from '../../../shared/routes'
import { appRouter } from '../../core/router'
import { apiGet } from '../../net/apiRequest'
import account from '../../ui/icons/account.svg'
import clock from '../../ui/icons/alarm-clock.svg'
import bankCard from '../../ui/icons/bank-card.svg'
import bell from '../../ui/icons/bell.svg'
import billList from '../../ui/icons/bill-list.svg'
import calendar from '../../ui/icons/calendar.svg'
import coupon from '../../ui/icons/coupon.svg'
import currency from '../../ui/icons/currency.svg'
import takeOut from '../../ui/icons/export.svg'
import feedback from '../../ui/icons/feedback.svg'
import gift from '../../ui/icons/gift.svg'
import history from '../../ui/icons/history.svg'
import takeIn from '../../ui/icons/import.svg'
import eraser from '../../ui/icons/key-clear.svg'
import mascot from '../../ui/icons/tab-mine.svg'
import widget from '../../ui/icons/widget.svg'
import { whileLoading } from '../../ui/loading'
import { userService } from '../account/UserService'
import { openPartnerMatch, runWhenMatched } from '../match/openPartnerMatch'
import type { MineViewModel } from './MineViewModel'

/** One cell of a grid. */
export interface MineGridEntry {
  title: string
  icon: string
  action(): unknown
}

const entry = (title: string, icon: string, action: () => unknown): MineGridEntry => ({ title, icon, action })
const page = (path: RoutePath) => () => appRouter().push(path)

/** Without a partner it leads to matching. */
const sharedEntry = (title: string, icon: string, action: () => unknown) =>
  entry(title, icon, () => runWhenMatched(action, `我的-${title}`))

/** They go on after a match: whoever has some can look at them and stop them also without a partner. */
async function openScheduledBills(): Promise<unknown> {
  const open = page('/timer_bill')
  if (userService().isMatched()) return open()
  const first = { page: 1, page_size: 1 }
  const reply = await whileLoading(() => apiGet('/api/regulars', ScheduledBillListReply, first))
  return reply.dataOnSuccess?.in_progress.length ? open() : openPartnerMatch('我的-定时记账')
}

export const commonEntries = (viewModel: MineViewModel): MineGridEntry[] => [
  entry('福利中心', gift, async () => (await import('../welfare/openWelfareEntry')).openWelfareEntry()),
  sharedEntry('小组件', widget, page('/mine/appwidget/detail')),
  sharedEntry('每月起始日', calendar, () => viewModel.editMonthStartDay()),
  entry('定时记账', clock, openScheduledBills),
  sharedEntry('资产管理', bankCard, page('/asset')),
  sharedEntry('币种设置', currency, page('/mine/currency')),
  sharedEntry('年账单', billList, page('/bill/annual')),
  sharedEntry('账单导入', takeIn, page('/import')),
  sharedEntry('账单导出', takeOut, page('/export')),
  sharedEntry('账单清除', eraser, page('/bill/clear')),
  entry('历史数据', history, page('/history')),
  ...(viewModel.coupons.length > 0
    ? [sharedEntry('外卖红包天天领', coupon, () => viewModel.openCoupons())]
    : []),
]

export const serviceEntries: MineGridEntry[] = [
  sharedEntry('通知设置', bell, page('/mine/notify_set/notifySet')),
  entry('账号管理', account, page('/mine/safe')),
  entry('关于我们', mascot, page('/mine/about')),
  sharedEntry('意见反馈', feedback, page('/sop_home')),
]
