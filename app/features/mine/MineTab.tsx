import { type ReactNode, useEffect } from 'react'
import { BillTabType } from '../../../shared/records/bill'
import { appRouter } from '../../core/router'
import { PrimaryButton, ShadowCard } from '../../ui/buttons'
import { classes } from '../../ui/classes'
import next from '../../ui/icons/next.svg'
import { ProfileAvatar } from '../../ui/pictures'
import categories from '../../ui/pictures/all-categories.svg'
import autoBill from '../../ui/pictures/auto-bill.svg'
import nobody from '../../ui/pictures/avatar-unknown.svg'
import budget from '../../ui/pictures/budget-pie.svg'
import invite from '../../ui/pictures/partner-invite.svg'
import scanBills from '../../ui/pictures/scan-bills.svg'
import { TapGuard } from '../../ui/TapGuard'
import { useObservable } from '../../ui/useObservable'
import { userService } from '../account/UserService'
import { openScreenshotEntry } from '../capture/openScreenshotEntry'
import { openCategorySettings } from '../category/openCategorySettings'
import { openPartnerMatch, runWhenMatched } from '../match/openPartnerMatch'
import styles from './MineTab.module.css'
import type { MineViewModel } from './MineViewModel'
import { commonEntries, type MineGridEntry, serviceEntries } from './mineEntries'

export function MineTab({ viewModel }: { viewModel: MineViewModel }) {
  useObservable(viewModel)
  // What is hidden has no effects: they run each time it shows again.
  useEffect(() => viewModel.noteVisit(), [viewModel])
  const hasNoPartner = !userService().getFriendInfo()?.id
  return (
    <div className={styles.page}>
      <MineHeader matchedDays={viewModel.matchedDays.value} />
      {hasNoPartner && <MatchCard />}
      {!userService().isMatched() && <SingleUseRow onTap={() => viewModel.startAlone()} />}
      <div className={styles.tiles}>
        <MineFeatureTile
          icon={scanBills}
          label="懒人记账"
          badge="HOT"
          news={viewModel.areReadBillsWaiting.value ? '有结果啦' : undefined}
          onTap={() => runWhenMatched(() => openScreenshotEntry('我的', '我的'), '我的页面-懒人记账')}
        />
        <MineFeatureTile
          icon={autoBill}
          label="自动记账"
          onTap={() => runWhenMatched(() => appRouter().push('/bill/auto_record_setting'), '我的-自动记账')}
        />
        <MineFeatureTile
          icon={categories}
          label="类目管理"
          onTap={() =>
            runWhenMatched(() => openCategorySettings(BillTabType.expense, '我的'), '我的-类目管理')
          }
        />
        <MineFeatureTile
          icon={budget}
          label="预算管理"
          onTap={() => runWhenMatched(() => viewModel.openMonthBudget(), '我的-预算管理')}
        />
      </div>
      <MineGridSection title="常用功能" entries={commonEntries(viewModel)} />
      <MineGridSection title="设置与服务" entries={serviceEntries} />
    </div>
  )
}

/** The two of the book, oneself in front. */
function MineHeader({ matchedDays }: { matchedDays: number }) {
  const users = userService()
  const user = users.getUserInfo()
  const partner = users.hasRealPartner() ? users.getFriendInfo() : null
  const companion = users.isMatched() && users.getFriendInfo()?.nickname
  const openProfile = () => appRouter().push('/mine/userinfo')
  const openPartner = () =>
    partner ? appRouter().push('/mine/friendinfo') : openPartnerMatch('我的-对方头像')
  return (
    <header className={styles.header}>
      <TapGuard aria-label="个人信息" onTap={openProfile}>
        <ProfileAvatar profile={user} size={64} borderWidth={3} borderColor="white" />
      </TapGuard>
      <TapGuard aria-label={partner ? '搭子的信息' : '邀请搭子'} onTap={openPartner}>
        <ProfileAvatar profile={partner} size={64} borderWidth={3} borderColor="white">
          <img src={nobody} alt="" width={64} height={64} className={styles.nobody} />
        </ProfileAvatar>
        {!partner && <span className={styles.badge}>邀请搭子</span>}
      </TapGuard>
      <div className={styles.names}>
        <h1 className="medium19_333333">
          <TapGuard onTap={openProfile}>{user?.nickname}</TapGuard>
        </h1>
        {companion ? (
          <>
            <p className="regular13_666666">
              和 <span>{companion}</span> 一起记账
            </p>
            <p className={styles.days}>
              第 <b>{matchedDays}</b> 天
            </p>
          </>
        ) : (
          <p className="regular13_666666">还没有搭子</p>
        )}
      </div>
    </header>
  )
}

function MatchCard() {
  return (
    <ShadowCard className={styles.match}>
      <img src={invite} alt="" width={120} height={90} />
      <div>
        <PrimaryButton className={styles.pill} onTap={() => openPartnerMatch('我的-立即匹配')}>
          立即匹配
        </PrimaryButton>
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

interface MineFeatureTileProps {
  icon: string
  label: string
  /** At the upper right corner. */
  badge?: ReactNode
  /** What waits behind it. */
  news?: string | undefined
  onTap(): unknown
}

function MineFeatureTile({ icon, label, badge, news, onTap }: MineFeatureTileProps) {
  return (
    <TapGuard className={styles.tile} aria-label={label} aria-description={news} onTap={onTap}>
      <img src={icon} alt="" width={40} height={40} />
      <span className="medium15_333333">{label}</span>
      <img src={next} alt="" width={16} height={16} />
      {badge && <span className={styles.corner}>{badge}</span>}
      {news && <span className={styles.news}>{news}</span>}
    </TapGuard>
  )
}

function MineGridSection({ title, entries }: { title: string; entries: MineGridEntry[] }) {
  return (
    <ShadowCard className={styles.section}>
      <h2 className="medium15_333333">{title}</h2>
      <div className={styles.grid}>
        {entries.map(({ title, icon, action }) => (
          <TapGuard key={title} className={styles.cell} onTap={action}>
            <img src={icon} alt="" width={28} height={28} />
            {title}
          </TapGuard>
        ))}
      </div>
    </ShadowCard>
  )
}
