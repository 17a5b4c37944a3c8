import { appEventBus } from '../../core/AppEventBus'
import { BaseViewModel } from '../../core/BaseViewModel'
import { appRouter } from '../../core/router'
import { apiDelete } from '../../net/apiRequest'
import { showCustomMessageDialog } from '../../ui/dialogs/CustomMessageDialog'
import { whileLoading } from '../../ui/loading'
import { showToast } from '../../ui/toast'
import { messageQueue } from '../chat/messageQueue'
import { bindOrChangePhone } from './bindPhone'
import { MatchStateEvent, UserProfileRefreshedEvent } from './events'
import { logout } from './logout'
import { handlePartnerUnbound, refreshUserProfile } from './profileSync'
import { userService } from './UserService'
import { userStore } from './UserStore'
import { hasUnsaved } from './unsaved'

/** The ways out: of a partnership, of the account, of this sign-in. */
export class AccountSecurityViewModel extends BaseViewModel {
  override initViewModel(): void {
    const redraw = () => this.safeNotifyListeners()
    this.keep(
      appEventBus().subscribeEvent(MatchStateEvent, redraw, 'accountSecurityMatch'),
      // After a partnership the mascot may come back.
      appEventBus().subscribeEvent(UserProfileRefreshedEvent, redraw, 'accountSecurityRefreshUserInfo'),
    )
  }

  async changePhone(): Promise<void> {
    if (await bindOrChangePhone()) this.safeNotifyListeners()
  }

  async endPartnership(): Promise<void> {
    const match_id = userStore().readMatchInfo()?.id
    if (!(await appRouter().push<boolean>('/mine/unbind'))) return
    const { code } = await unbindPartner(match_id)
    // The server says that it has ended already.
    if (code === 404) void refreshUserProfile()
    else showToast(code === 200 ? '解除匹配成功' : '操作失败、请重试', { replace: true })
  }

  async cancelAccount(): Promise<void> {
    if (!(await appRouter().push<boolean>('/mine/unsubscribe'))) return
    if (userService().hasRealPartner()) {
      showToast('请先解除匹配')
      return
    }
    const reply = await whileLoading(() => apiDelete('/api/user'))
    if (!reply.isSuccess) return
    logout('注销')
    showToast('注销成功', { replace: true })
  }

  async confirmLogout(): Promise<void> {
    const confirmed = await showCustomMessageDialog({
      title: '确定要退出登录吗？',
      ...(hasUnsaved() && { content: '还没有保存的内容会一起清除' }),
      buttons: 'both',
    })
    if (!confirmed) return
    logout('主动退出')
    showToast('退出成功')
  }
}

async function unbindPartner(match_id?: number | null) {
  const partnerId = userService().getFriendInfo()?.id
  const reply = await whileLoading(() => apiDelete('/api/match', null, match_id ? { match_id } : {}))
  if (reply.code !== 200) return reply
  handlePartnerUnbound()
  if (partnerId) void messageQueue().then((queue) => queue.sendUnbindNotice(partnerId))
  return reply
}
