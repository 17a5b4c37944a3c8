import { type CSSProperties, type ReactNode, useState } from 'react'
import unchecked from '../../ui/icons/checkbox-off.svg'
import checked from '../../ui/icons/checkbox-on.svg'
import close from '../../ui/icons/close.svg'
import styles from './CarrierSheet.module.css'

interface Frame {
  x: number
  y: number
  width: number
  height: number
}

/** What this sheet draws of the look that the app asks for. */
export interface CarrierPage {
  frame: Frame
  alertBlurViewColor: number
  alertBlurViewAlpha: number
  contentViewColor: number
  navBackImageframe: Frame
  sloganFrame: Frame
  numberColor: number
  numberFontSize: number
  numberFrame: Frame
  loginBtnText: string
  loginBtnTextColor: number
  loginBtnFrame: Frame
  changeBtnTitle: string
  changeBtnColor: number
  changeBtnFrame: Frame
  privacyFrame: Frame
  privacyFontSize: number
  privacyColor: number
  privacyOperatorColor: number
  privacyOne: string[]
  privacyTwo: string[]
  privacyAlertUi: {
    alertFrame: Frame
    alertBgColor: number
    titleContent: string
    titleFrame: Frame
    contentColor: number
    contentFrame: Frame
    btnContent: string
    btnFrame: Frame
  }
}

const css = (argb: number) => `#${(argb & 0xffffff).toString(16).padStart(6, '0')}`
const at = ({ x, y, width, height }: Frame): CSSProperties => ({ left: x, top: y, width, height })
/** At the lower edge, however high the screen is by now. */
const sheet = ({ height }: Frame): CSSProperties => ({ left: 0, right: 0, bottom: 0, height })

interface Props {
  page: CarrierPage
  number: string
  choose(choice: 'login' | 'other' | 'closed'): void
}

/** The carrier's page over the app: it shows the number of the card and asks whether it may be told. */
export function CarrierSheet({ page, number, choose }: Props) {
  const [isTicked, setTicked] = useState(false)
  const [isAsking, setAsking] = useState(false)
  const mask = { background: css(page.alertBlurViewColor), opacity: page.alertBlurViewAlpha }
  const agreements = (color: number) => (
    <span style={{ color: css(color) }}>
      《运营商认证服务协议》 {page.privacyOne[0]} {page.privacyTwo[0]}
    </span>
  )
  return (
    <main aria-label="运营商一键登录" className={styles.screen}>
      <button
        type="button"
        aria-label="取消"
        className={styles.mask}
        style={mask}
        onClick={() => choose('closed')}
      />
      <section
        className={styles.sheet}
        style={{ ...sheet(page.frame), background: css(page.contentViewColor) }}
      >
        <p style={at(page.sloganFrame)}>认证服务由运营商提供（模拟）</p>
        <button
          type="button"
          aria-label="关闭"
          className={styles.close}
          style={at(page.navBackImageframe)}
          onClick={() => choose('closed')}
        >
          <img src={close} alt="" width={20} height={20} />
        </button>
        <strong
          className="figure"
          style={{ ...at(page.numberFrame), color: css(page.numberColor), fontSize: page.numberFontSize }}
        >
          {number.replace(/^(\d{3})\d{4}/, '$1****')}
        </strong>
        <button
          type="button"
          className={styles.login}
          style={{ ...at(page.loginBtnFrame), color: css(page.loginBtnTextColor) }}
          onClick={() => (isTicked ? choose('login') : setAsking(true))}
        >
          {page.loginBtnText}
        </button>
        <button
          type="button"
          style={{ ...at(page.changeBtnFrame), color: css(page.changeBtnColor) }}
          onClick={() => choose('other')}
        >
          {page.changeBtnTitle}
        </button>
        <label
          className={styles.agreements}
          style={{ ...at(page.privacyFrame), color: css(page.privacyColor), fontSize: page.privacyFontSize }}
        >
          <input type="checkbox" checked={isTicked} onChange={() => setTicked(!isTicked)} />
          <img src={isTicked ? checked : unchecked} alt="" width={16} height={16} />
          <span>阅读并同意 {agreements(page.privacyOperatorColor)}</span>
        </label>
      </section>
      {isAsking && (
        <ConsentAlert
          look={page.privacyAlertUi}
          onAgree={() => choose('login')}
          onClose={() => setAsking(false)}
        >
          {agreements(page.privacyAlertUi.contentColor)}
        </ConsentAlert>
      )}
    </main>
  )
}

interface ConsentAlertProps {
  look: CarrierPage['privacyAlertUi']
  onAgree(): void
  onClose(): void
  children: ReactNode
}

function ConsentAlert({ look, onAgree, onClose, children }: ConsentAlertProps) {
  return (
    <>
      <button type="button" aria-label="不同意" className={styles.alertMask} onClick={onClose} />
      <section
        className={styles.alert}
        style={{ ...sheet(look.alertFrame), background: css(look.alertBgColor) }}
      >
        <h2 style={{ height: look.titleFrame.height, marginTop: look.titleFrame.y }}>{look.titleContent}</h2>
        <p style={{ margin: `${look.contentFrame.y}px ${look.contentFrame.x}px` }}>{children}</p>
        <button
          type="button"
          style={{ width: look.btnFrame.width, height: look.btnFrame.height, marginTop: look.btnFrame.y }}
          onClick={onAgree}
        >
          {look.btnContent}
        </button>
      </section>
    </>
  )
}
