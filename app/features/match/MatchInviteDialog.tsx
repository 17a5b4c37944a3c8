import type { ReactNode } from 'react'
import { trackEvent } from '../../core/analytics'
import { copyText } from '../../host/device'
import { CloseButton } from '../../ui/CloseButton'
import { classes } from '../../ui/classes'
import qq from '../../ui/icons/chat-qq.svg'
import wechat from '../../ui/icons/chat-wechat.svg'
import refresh from '../../ui/icons/refresh.svg'
import { dismissOverlay, showOverlay } from '../../ui/overlay'
import pair from '../../ui/pictures/match-pair.svg'
import { showKeyboardInputSheet } from '../../ui/sheets/KeyboardInputSheet'
import { TapGuard } from '../../ui/TapGuard'
import { showToast } from '../../ui/toast'
import { lookUpPartner } from './lookUpPartner'
import { showMatchConfirmDialog } from './MatchConfirmDialog'
import styles from './MatchInviteDialog.module.css'
import { bindVirtualPartner } from './mascotPartner'
import { loadMatchBannerConfig } from './matchBanner'
import { useOwnMatchCode } from './ownMatchCode'
import { refreshMatchState } from './refreshMatchState'
import { type InviteChannel, shareMatchInvite } from './shareMatchInvite'

const tag = 'matchDialog'
const codeTag = 'MatchInput'

export interface MatchInviteOptions {
  /** In place of the picture and its two lines. */
  header?: ReactNode
  /** Makes room for a header that shows the banner, when there are any. */
  bannerLayout?: boolean
}

/** The older way to a partner: a sheet in place of the page. */
export async function showMatchInviteDialog(options: MatchInviteOptions): Promise<void> {
  await showOverlay(<MatchInviteDialog {...options} />, { tag, align: 'bottom', backReachesPage: true })
}

function MatchInviteDialog({ header, bannerLayout = true }: MatchInviteOptions) {
  const code = useOwnMatchCode()
  const isCompact = bannerLayout && loadMatchBannerConfig().length > 0
  const invite = (channel: InviteChannel) => () => shareMatchInvite(channel, code, '存钱')
  return (
    <section aria-label="双人绑定">
      <div className={styles.alone}>
        暂时无法/不方便匹配?
        <TapGuard onTap={startAlone}>单人使用</TapGuard>
      </div>
      <div className={classes(styles.sheet, isCompact && styles.compact)}>
        <header>
          <TapGuard className={styles.refresh} onTap={() => refreshMatchState(() => dismissOverlay(tag))}>
            <img src={refresh} alt="" width={16} height={16} />
            刷新匹配状态
          </TapGuard>
          <CloseButton size={24} onTap={() => dismissOverlay(tag)} />
        </header>
        {header ?? (
          <div className={styles.title}>
            <img src={pair} alt="" width={146} height={100} />
            <h2 className="medium19_333333">双人绑定</h2>
            <p className="regular13_666666">每月少花一半的钱</p>
          </div>
        )}
        <TapGuard className={styles.codeBox} onTap={showMatchCodeInputSheet}>
          点击输入对方匹配码
        </TapGuard>
        <p className={styles.own}>
          我的匹配码 <strong className="figure">{code}</strong>
          <TapGuard onTap={() => copyCode(code)}>复制</TapGuard>
        </p>
        <p className={classes(styles.hint, 'regular14_999999')}>快去邀请另一半吧</p>
        <div className={styles.share}>
          <TapGuard aria-label="分享给QQ好友" onTap={invite('tencent_chat')}>
            <img src={qq} alt="" width={48} height={48} />
          </TapGuard>
          <TapGuard aria-label="分享给微信好友" onTap={invite('wechat_chat')}>
            <img src={wechat} alt="" width={48} height={48} />
          </TapGuard>
        </div>
      </div>
    </section>
  )
}

function startAlone(): void {
  trackEvent('trial_match_pop_ck', { rk_test: 'banner' })
  dismissOverlay(tag)
  void bindVirtualPartner()
}

async function copyCode(code: string): Promise<void> {
  if (await copyText(code)) showToast('复制成功')
}

function showMatchCodeInputSheet(): void {
  void showKeyboardInputSheet({
    tag: codeTag,
    hintText: '输入对方的匹配码',
    maxLength: 8,
    digitsOnly: true,
    takesNothing: true,
    async onSubmit(code) {
      const partner = await lookUpPartner(code)
      if (!partner) return
      dismissOverlay(codeTag)
      dismissOverlay(tag)
      void showMatchConfirmDialog(partner, code)
    },
  })
}
