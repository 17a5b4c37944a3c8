import background from '../../ui/pictures/login-background.svg'
import wordMark from '../../ui/pictures/word-mark.svg'
import { TapGuard } from '../../ui/TapGuard'
import { ConsentLine } from './ConsentLine'
import styles from './LoginMainPage.module.css'
import type { LoginMainViewModel } from './LoginMainViewModel'
import { type LoginButtonStyle, loginButtons } from './loginButtons'

export function LoginMainPage({ viewModel }: { viewModel: LoginMainViewModel }) {
  return (
    <main className={styles.page} aria-label="选择登录方式">
      <img src={background} alt="" className={styles.background} />
      <header>
        <img src={wordMark} alt="啾朵口袋" height={40} />
        <p className="regular14_666666">两个人，一本账</p>
      </header>
      {Object.values(loginButtons).map((style) => (
        <LoginTypeButton
          key={style.type.name}
          style={style}
          onTap={() => viewModel.onLoginMethodTap(style.type)}
        />
      ))}
      <ConsentLine ticked={viewModel.consentTicked} />
    </main>
  )
}

function LoginTypeButton({ style, onTap }: { style: LoginButtonStyle; onTap(): unknown }) {
  const { type, icon, color, textColor, border = 'none' } = style
  return (
    <TapGuard className={styles.button} style={{ background: color, color: textColor, border }} onTap={onTap}>
      <img src={icon} alt="" width={24} height={24} />
      {type.label}
    </TapGuard>
  )
}
