import { type CSSProperties, useEffect, useRef, useState } from 'react'
import { appEventBus } from '../../../core/AppEventBus'
import { trackEvent } from '../../../core/analytics'
import { pause } from '../../../core/pause'
import { appRouter } from '../../../core/router'
import { PrimaryButton } from '../../../ui/buttons'
import { Emoji } from '../../../ui/Emoji'
import { Fireworks } from '../../../ui/motion/Fireworks'
import { dismissOverlay, showOverlay } from '../../../ui/overlay'
import vault from '../../../ui/pictures/vault.svg'
import present from '../../../ui/pictures/vault-present.svg'
import { rectOnPhone, screenHeight } from '../../../ui/screen'
import { TapGuard } from '../../../ui/TapGuard'
import { userService } from '../../account/UserService'
import { openPartnerMatch } from '../../match/openPartnerMatch'
import { BottomNavigatorType } from '../BottomNavigatorType'
import { SwitchHomeTabEvent } from '../events'
import { playTabIconAnimation, tabIconOf } from '../tabIcons'
import styles from './HomeVaultDialog.module.css'

const tag = 'HomeVaultDialog'
const from = '上新弹窗'
const flightTime = 300
const pageOpensAfter = 200

/** Announces the vaults. It leaves into the tab in which they are found. */
export async function showHomeVaultDialog(): Promise<void> {
  await showOverlay(<HomeVaultDialog />, {
    tag,
    animation: 'fade',
    maskColor: 'transparent',
    backDismiss: false,
  })
}

function HomeVaultDialog() {
  const card = useRef<HTMLDivElement>(null)
  const [flight, setFlight] = useState<CSSProperties>()
  useEffect(() => trackEvent('xjk_new_pop_show'), [])
  const leave = async () => {
    setFlight({ translate: wayToTab(card.current), scale: 0 })
    await pause(flightTime)
    dismissOverlay(tag)
    playTabIconAnimation(BottomNavigatorType.wish)
  }
  const look = async () => {
    trackEvent('xjk_new_pop_ck')
    await leave()
    await pause(pageOpensAfter)
    openVaults()
  }
  return (
    <section
      className={styles.dialog}
      style={{ height: screenHeight() }}
      aria-label="小金库上新"
      inert={flight !== undefined}
    >
      <TapGuard className={styles.mask} aria-label="关闭" onTap={leave} />
      <div ref={card} className={styles.flying} style={flight}>
        <img src={present} alt="" width={200} height={120} />
        <div className={styles.card}>
          <h2 className="medium19_333333">新功能上线啦！</h2>
          <img src={vault} alt="" width={180} height={120} />
          <ul className="regular14_666666">
            <li>
              <Emoji emoji="💡" size={18} />
              开启小金库，安全实现真实攒钱
            </li>
            <li>
              <Emoji emoji="💰" size={18} />
              攒钱自动扣，轻松存下大款
            </li>
          </ul>
          <PrimaryButton onTap={look}>去看看</PrimaryButton>
        </div>
      </div>
      <Fireworks className={styles.fireworks} />
    </section>
  )
}

/** From the middle of the card to that of the tab's icon, or of the screen's corner while there is no tab. */
function wayToTab(card: Element | null): string {
  const middle = (element: Element | null | undefined) => {
    if (!element) return [0, 0] as const
    const { x, y, width, height } = rectOnPhone(element)
    return [x + width / 2, y + height / 2] as const
  }
  const [x, y] = middle(card)
  const [tabX, tabY] = middle(tabIconOf(BottomNavigatorType.wish))
  return `${tabX - x}px ${tabY - y}px`
}

function openVaults(): void {
  if (!userService().isMatched()) return void openPartnerMatch(`小金库${from}`)
  appEventBus().fireEvent(new SwitchHomeTabEvent(BottomNavigatorType.wish))
  void appRouter().push('/vault', { from })
}
