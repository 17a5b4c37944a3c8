import { PrimaryButton, ShadowCard } from '../../ui/buttons'
import qq from '../../ui/icons/chat-qq.svg'
import wechat from '../../ui/icons/chat-wechat.svg'
import copy from '../../ui/icons/copy.svg'
import refresh from '../../ui/icons/refresh.svg'
import { leaveOnEnter } from '../../ui/leaveOnEnter'
import pair from '../../ui/pictures/match-pair.svg'
import { TapGuard } from '../../ui/TapGuard'
import { useObservable } from '../../ui/useObservable'
import { userService } from '../account/UserService'
import { MatchBackdrop } from './MatchBackdrop'
import styles from './MatchWithFriendPage.module.css'
import type { MatchWithFriendViewModel } from './MatchWithFriendViewModel'
import { matchTitle } from './matchTitle'

export function MatchWithFriendPage({ viewModel }: { viewModel: MatchWithFriendViewModel }) {
  const code = useObservable(viewModel.matchCode)
  const title = matchTitle()
  return (
    <main className={styles.page} aria-label="匹配搭子">
      <MatchBackdrop />
      <img src={title.picture} alt={title.text} width={216} height={60} className={styles.title} />
      <img src={pair} alt="" width={120} height={82} className={styles.pair} />
      <ShadowCard className={styles.card}>
        <p className="medium14_666666">我的匹配码：</p>
        <div className={styles.code}>
          <strong className="figure" data-testid="match-code">
            {code}
          </strong>
          <TapGuard className={styles.link} onTap={() => viewModel.copyMatchCode()}>
            <img src={copy} alt="" width={18} height={18} />
            复制匹配码
          </TapGuard>
        </div>
        <div className={styles.share}>
          <TapGuard onTap={() => viewModel.inviteBy('tencent_chat')}>
            <img src={qq} alt="" width={24} height={24} />
            分享给QQ好友
          </TapGuard>
          <TapGuard onTap={() => viewModel.inviteBy('wechat_chat')}>
            <img src={wechat} alt="" width={24} height={24} />
            分享给微信好友
          </TapGuard>
        </div>
      </ShadowCard>
      <ShadowCard className={styles.card}>
        <div className={styles.heading}>
          <h2 className="medium16_333333">立即匹配搭子</h2>
          <TapGuard className={styles.link} onTap={() => viewModel.refreshMatchState()}>
            <img src={refresh} alt="" width={16} height={16} />
            刷新匹配状态
          </TapGuard>
        </div>
        <input
          className="figure"
          aria-label="对方匹配码"
          placeholder="点击输入对方匹配码"
          inputMode="numeric"
          enterKeyHint="done"
          value={useObservable(viewModel.partnerCode)}
          onClick={() => viewModel.trackClick('点击输入')}
          onChange={(event) => viewModel.typePartnerCode(event.target.value)}
          onKeyDown={leaveOnEnter}
        />
        <PrimaryButton onTap={() => viewModel.findPartner()}>立即匹配</PrimaryButton>
      </ShadowCard>
      {!userService().isMatched() && (
        <TapGuard className={styles.skip} onTap={() => viewModel.skipMatching()}>
          跳过匹配，我想单人使用
        </TapGuard>
      )}
    </main>
  )
}
