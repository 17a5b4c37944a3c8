import { appRouter } from '../../core/router'
import { commonStore } from '../../core/stores'
import { PrimaryButton, ShadowCard } from '../../ui/buttons'
import { classes } from '../../ui/classes'
import calendar from '../../ui/icons/calendar.svg'
import settings from '../../ui/icons/settings.svg'
import wallet from '../../ui/icons/wallet-outline.svg'
import { ProfileAvatar } from '../../ui/pictures'
import nobody from '../../ui/pictures/avatar-unknown.svg'
import invite from '../../ui/pictures/partner-invite.svg'
import { SettingsRow } from '../../ui/rows'
import { TapGuard } from '../../ui/TapGuard'
import { useObservable } from '../../ui/useObservable'
import { userService } from '../account/UserService'
import { openPartnerMatch, runWhenMatched } from '../match/openPartnerMatch'
import styles from './MineTab.module.css'
import type { MineViewModel } from './MineViewModel'

export function MineTab({ viewModel }: { viewModel: MineViewModel }) {
  useObservable(viewModel)
  const { startDay, currencySymbol } = commonStore()
  const hasNoPartner = !userService().getFriendInfo()?.id
  return (
    <div className={styles.page}>
      <MineHeader />
      {hasNoPartner && <MatchCard />}
      {!userService().isMatched() && <SingleUseRow onTap={() => viewModel.startAlone()} />}
      <ShadowCard>
        <SettingsRow
          icon={calendar}
          title="每月起始日"
          value={`${startDay}日`}
          onTap={() => runWhenMatched(() => viewModel.editMonthStartDay(), '我的-每月起始日')}
        />
        <SettingsRow
          icon={wallet}
          title="币种设置"
          value={currencySymbol}
          onTap={() => runWhenMatched(() => appRouter().push('/mine/currency'), '我的-币种设置')}
        />
        <SettingsRow icon={settings} title="账号管理" onTap={() => appRouter().push('/mine/safe')} />
      </ShadowCard>
    </div>
  )
}

/** The two of the book, oneself in front. */
function MineHeader() {
  const users = userService()
  const user = users.getUserInfo()
  const partner = users.hasRealPartner() ? users.getFriendInfo() : null
  const companion = users.isMatched() && users.getFriendInfo()?.nickname
  const openPartner = () =>
    partner ? appRouter().push('/mine/friendinfo') : openPartnerMatch('我的-对方头像')
  return (
    <header className={styles.header}>
      <TapGuard aria-label="个人信息" onTap={() => appRouter().push('/mine/userinfo')}>
        <ProfileAvatar profile={user} size={64} borderWidth={3} borderColor="white" />
      </TapGuard>
      <TapGuard aria-label={partner ? '搭子的信息' : '邀请搭子'} onTap={openPartner}>
        <ProfileAvatar profile={partner} size={64} borderWidth={3} borderColor="white">
          <img src={nobody} alt="" width={64} height={64} className={styles.nobody} />
        </ProfileAvatar>
        {!partner && <span className={styles.badge}>邀请搭子</span>}
      </TapGuard>
      <div className={styles.names}>
        <h1 className="medium19_333333">{user?.nickname}</h1>
        <p className="regular13_666666">{companion ? `和 ${companion} 一起记账` : '还没有搭子'}</p>
      </div>
    </header>
  )
}

function MatchCard() {
  return (
    <ShadowCard className={styles.match}>
      <img src={invite} alt="" width={120} height={90} />
      <div>
        <PrimaryButton onTap={() => openPartnerMatch('我的-立即匹配')}>立即匹配</PrimaryButton>
        <p className={classes(styles.hint, 'regular13_666666')}>两人一起攒钱记账</p>
      </div>
    </ShadowCard>
  )
}

function SingleUseRow({ onTap }: { onTap(): unknown }) {
  return (
    <TapGuard className={styles.alone} onTap={onTap}>
      暂时无法/不方便匹配?
      <strong>单人使用 &gt;</strong>
    </TapGuard>
  )
}
