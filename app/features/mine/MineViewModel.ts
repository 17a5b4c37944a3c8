import { appEventBus } from '../../core/AppEventBus'
import { trackEvent } from '../../core/analytics'
import { BaseViewModel } from '../../core/BaseViewModel'
import { commonStore } from '../../core/stores'
import { apiPut } from '../../net/apiRequest'
import { showDayPickerSheet } from '../../ui/pickers/DayPickerSheet'
import { showToast } from '../../ui/toast'
import { MatchStateEvent, UserInfoChangedEvent, UserProfileRefreshedEvent } from '../account/events'
import { bindVirtualPartner } from '../match/mascotPartner'
import { ChangeCurrencyEvent, fireDataRefreshEvents, StartDayChangedEvent } from './events'

const name = 'mineTab'
/** Every month has these. */
const startDays = Array.from({ length: 28 }, (_, index) => String(index + 1))

export class MineViewModel extends BaseViewModel {
  override initViewModel(): void {
    const redraw = () => this.safeNotifyListeners()
    const bus = appEventBus()
    this.keep(
      bus.subscribeEvent(MatchStateEvent, redraw, `${name}Match`),
      bus.subscribeEvent(UserInfoChangedEvent, redraw, `${name}UserState`),
      bus.subscribeEvent(UserProfileRefreshedEvent, redraw, `${name}RefreshUserInfo`),
      bus.subscribeEvent(ChangeCurrencyEvent, redraw, `${name}ChangeCurrencyEvent`),
      bus.subscribeEvent(StartDayChangedEvent, redraw, `${name}StartDayChangedEvent`),
    )
  }

  /** With the mascot as the partner. */
  async startAlone(): Promise<void> {
    trackEvent('trial_detail_mine_ck')
    await bindVirtualPartner(true)
  }

  async editMonthStartDay(): Promise<void> {
    trackEvent('startdate_set')
    const initial = commonStore().startDay - 1
    const position = await showDayPickerSheet({
      title: '设置每月起始日',
      description: 'App内各模块的数据统计都会以设置好的日期作为每个月数据计算的起始点。',
      items: startDays,
      initial,
    })
    if (position !== undefined && position !== initial) await saveMonthStartDay(position + 1)
  }
}

/** The phone counts like the server, so it takes over only a day that the server has taken. */
async function saveMonthStartDay(day: number): Promise<void> {
  const reply = await apiPut('/api/settings/start-day', { start_day: day })
  showToast(reply.isSuccess ? '修改成功' : reply.msg, { replace: true })
  if (!reply.isSuccess) return
  commonStore().startDay = day
  fireDataRefreshEvents()
}
