import { ShadowCard } from '../../ui/buttons'
import { showCustomMessageDialog } from '../../ui/dialogs/CustomMessageDialog'
import logoutIcon from '../../ui/icons/logout.svg'
import next from '../../ui/icons/next.svg'
import { ProfileAvatar } from '../../ui/pictures'
import { TapGuard } from '../../ui/TapGuard'
import { showToast } from '../../ui/toast'
import { logout } from '../account/logout'
import { userService } from '../account/UserService'
import styles from './MineTab.module.css'

export function MineTab() {
  const user = userService().getUserInfo()
  const friend = userService().getFriendInfo()
  return (
    <div className={styles.tab}>
      <header className={styles.header}>
        <ProfileAvatar profile={user} size={64} borderWidth={3} borderColor="white" />
        <div>
          <h1 className="medium19_333333">{user?.nickname}</h1>
          <p className="regular13_666666">{friend ? `和 ${friend.nickname} 一起记账` : '还没有搭子'}</p>
        </div>
      </header>
      <ShadowCard>
        <TapGuard className={styles.row} onTap={confirmLogout}>
          <img src={logoutIcon} alt="" width={22} height={22} />
          退出登录
          <img src={next} alt="" width={16} height={16} />
        </TapGuard>
      </ShadowCard>
    </div>
  )
}

export async function confirmLogout(): Promise<void> {
  const confirmed = await showCustomMessageDialog({ title: '确定要退出登录吗？', buttons: 'both' })
  if (!confirmed) return
  logout('主动退出')
  showToast('退出成功')
}
