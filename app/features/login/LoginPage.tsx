import { LoginType } from '../../../shared/records/loginType'
import { PrimaryButton, SecondaryButton } from '../../ui/buttons'
import { leaveOnEnter } from '../../ui/leaveOnEnter'
import { TapGuard } from '../../ui/TapGuard'
import { useObservable } from '../../ui/useObservable'
import { ConsentLine } from './ConsentLine'
import { LoginBackground, LoginHeader } from './LoginBackground'
import styles from './LoginPage.module.css'
import type { LoginViewModel } from './LoginViewModel'
import { isOffered } from './loginButtons'
import { loginConfig } from './loginConfig'

export function LoginPage({ viewModel }: { viewModel: LoginViewModel }) {
  const isOneTap = useObservable(viewModel.oneTapMode)
  return (
    <main className={styles.page} aria-label="登录">
      <LoginBackground />
      <TapGuard className={styles.contact} onTap={loginConfig().openContact}>
        联系客服
      </TapGuard>
      <div className={styles.form}>
        <LoginHeader />
        {isOneTap ? <OneTapButtons viewModel={viewModel} /> : <PhoneForm viewModel={viewModel} />}
      </div>
      <OtherWays viewModel={viewModel} />
      <ConsentLine
        ticked={viewModel.consentTicked}
        agreements={loginConfig().agreements}
        className={styles.consent}
      />
    </main>
  )
}

function OneTapButtons({ viewModel }: { viewModel: LoginViewModel }) {
  const typeNumber = () => {
    viewModel.oneTapMode.value = false
  }
  return (
    <div className={styles.oneTap}>
      <PrimaryButton onTap={() => viewModel.startOneTapLogin()}>手机号一键登录</PrimaryButton>
      <SecondaryButton onTap={typeNumber}>使用其它手机号登陆</SecondaryButton>
    </div>
  )
}

function PhoneForm({ viewModel }: { viewModel: LoginViewModel }) {
  useObservable(viewModel)
  const secondsLeft = useObservable(viewModel.secondsLeft)
  return (
    <>
      <label className={styles.field}>
        <span className="medium15_333333">+86</span>
        <input
          aria-label="手机号"
          placeholder="请输入手机号"
          inputMode="tel"
          autoComplete="tel-national"
          value={useObservable(viewModel.phone)}
          onChange={(event) => viewModel.typePhone(event.target.value)}
          onKeyDown={leaveOnEnter}
        />
      </label>
      <div className={styles.field}>
        <input
          aria-label="验证码"
          className={viewModel.shownCode && styles.told}
          placeholder={`请输入验证码 ${viewModel.shownCode}`.trim()}
          inputMode="numeric"
          autoComplete="one-time-code"
          value={useObservable(viewModel.code)}
          onChange={(event) => viewModel.typeCode(event.target.value)}
          onKeyDown={(event) => event.key === 'Enter' && void viewModel.loginWithSmsCode()}
        />
        <TapGuard
          className={styles.request}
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
      {viewModel.oneTapAvailable.value && (
        <TapGuard
          className={styles.toOneTap}
          onTap={() => {
            viewModel.oneTapMode.value = true
          }}
        >
          本机手机号一键登录
        </TapGuard>
      )}
    </>
  )
}

function OtherWays({ viewModel }: { viewModel: LoginViewModel }) {
  const hasOneTap = useObservable(viewModel.oneTapAvailable)
  const shown = loginConfig().buttonStyles.filter(
    (style) => isOffered(style) && (hasOneTap || style.type !== LoginType.phone),
  )
  return (
    <section className={styles.others}>
      <h2 className="regular13_999999">使用其他方式登录</h2>
      <div>
        {shown.map(({ type, icon }) => (
          <TapGuard key={type.name} aria-label={type.label} onTap={() => viewModel.loginWithKind(type)}>
            <img src={icon} alt="" width={44} height={44} />
          </TapGuard>
        ))}
      </div>
    </section>
  )
}
