import { TapGuard } from '../../ui/TapGuard'
import { ConsentLine } from './ConsentLine'
import styles from './LoginMainPage.module.css'
import type { LoginMainViewModel } from './LoginMainViewModel'
import { LoginTypeButton } from './LoginTypeButton'
import { isOffered } from './loginButtons'
import { loginConfig } from './loginConfig'

export function LoginMainPage({ viewModel }: { viewModel: LoginMainViewModel }) {
  const { Background, Header, buttonStyles, agreements, openContact } = loginConfig()
  return (
    <main className={styles.page} aria-label="选择登录方式">
      <Background />
      <div className={styles.header}>
        <Header />
      </div>
      <div className={styles.buttons}>
        {buttonStyles.filter(isOffered).map((style) => (
          <LoginTypeButton
            key={style.type.name}
            style={style}
            onTap={() => viewModel.onLoginMethodTap(style.type)}
          />
        ))}
      </div>
      <ConsentLine ticked={viewModel.consentTicked} agreements={agreements} className={styles.consent} />
      <TapGuard className={styles.contact} aria-label="联系客服" onTap={openContact} />
    </main>
  )
}
