import { appRouter } from '../../core/router'
import { PrimaryButton } from '../../ui/buttons'
import { classes } from '../../ui/classes'
import unchecked from '../../ui/icons/checkbox-off.svg'
import checked from '../../ui/icons/checkbox-on.svg'
import background from '../../ui/pictures/login-background.svg'
import wordMark from '../../ui/pictures/word-mark.svg'
import { TapGuard } from '../../ui/TapGuard'
import { useObservable } from '../../ui/useObservable'
import { openAgreementPage } from './agreements'
import styles from './LoginPage.module.css'
import type { LoginViewModel } from './LoginViewModel'

export function LoginPage({ viewModel }: { viewModel: LoginViewModel }) {
  useObservable(viewModel)
  const isTicked = useObservable(viewModel.consentTicked)
  const secondsLeft = useObservable(viewModel.secondsLeft)
  return (
    <main className={styles.page} aria-label="登录">
      <img src={background} alt="" className={styles.background} />
      <TapGuard className={styles.contact} onTap={() => void appRouter().push('/contact_customer')}>
        联系客服
      </TapGuard>
      <div className={styles.form}>
        <img src={wordMark} alt="啾朵口袋" height={40} />
        <p className="regular14_666666">两个人，一本账</p>
        <label className={styles.field}>
          <span className="medium15_333333">+86</span>
          <input
            aria-label="手机号"
            placeholder="请输入手机号"
            inputMode="numeric"
            autoComplete="tel-national"
            value={useObservable(viewModel.phone)}
            onChange={(event) => viewModel.typePhone(event.target.value)}
          />
        </label>
        <div className={styles.field}>
          <input
            aria-label="验证码"
            placeholder="请输入验证码"
            inputMode="numeric"
            autoComplete="one-time-code"
            value={useObservable(viewModel.code)}
            onChange={(event) => viewModel.typeCode(event.target.value)}
            onKeyDown={(event) => event.key === 'Enter' && void viewModel.loginWithSmsCode()}
          />
          <TapGuard
            className={viewModel.canRequestCode ? 'medium14_E8BC1B' : 'medium14_B4B4B4'}
            disabled={!viewModel.canRequestCode}
            onTap={() => viewModel.requestLoginSmsCode()}
          >
            {viewModel.canRequestCode ? '获取验证码' : `${secondsLeft}秒后重试`}
          </TapGuard>
        </div>
        <PrimaryButton
          className={styles.login}
          onTap={viewModel.loginEnabled ? () => viewModel.loginWithSmsCode() : undefined}
        >
          登录/注册
        </PrimaryButton>
      </div>
      <div className={classes(styles.consent, 'regular13_999999')}>
        <label>
          <input type="checkbox" checked={isTicked} onChange={() => viewModel.tickConsent()} />
          <img src={isTicked ? checked : unchecked} alt="" width={18} height={18} />
          阅读并同意
        </label>
        <TapGuard className={styles.link} onTap={() => openAgreementPage('privacy')}>
          《隐私政策》
        </TapGuard>
        与
        <TapGuard className={styles.link} onTap={() => openAgreementPage('user')}>
          《用户协议》
        </TapGuard>
      </div>
    </main>
  )
}
