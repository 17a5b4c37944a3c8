import { useEffect, useRef } from 'react'
import { appRouter } from '../../core/router'
import { classes } from '../../ui/classes'
import edit from '../../ui/icons/edit.svg'
import { TapGuard } from '../../ui/TapGuard'
import { useObservable } from '../../ui/useObservable'
import { formatPhoneNumber } from '../account/phoneNumber'
import styles from './CodeInputPage.module.css'
import type { CodeInputViewModel } from './CodeInputViewModel'
import { LoginStepPage } from './LoginStepPage'
import { codeLength } from './smsCodes'

const cells = Array.from({ length: codeLength }, (_, index) => index)

export function CodeInputPage({ viewModel }: { viewModel: CodeInputViewModel }) {
  const code = useObservable(viewModel.code)
  const secondsLeft = useObservable(viewModel.secondsLeft)
  const field = useRef<HTMLInputElement>(null)
  useEffect(() => field.current?.focus({ preventScroll: true }), [])
  return (
    <LoginStepPage title="请输入验证码" label="请输入验证码">
      <p className={classes(styles.sentTo, 'regular14_666666')}>
        已将验证码发送至{formatPhoneNumber(viewModel.digits)}
        <TapGuard aria-label="修改手机号" onTap={() => appRouter().pop()}>
          <img src={edit} alt="" width={18} height={18} />
        </TapGuard>
      </p>
      <div className={styles.cells}>
        {cells.map((index) => (
          <span key={index} className={classes('figure', index === code.length && styles.next)}>
            {code[index]}
          </span>
        ))}
        <input
          ref={field}
          aria-label="验证码"
          inputMode="numeric"
          autoComplete="one-time-code"
          value={code}
          onChange={(event) => viewModel.typeCode(event.target.value)}
        />
      </div>
      <p className={classes(styles.help, 'regular14_999999')}>
        收不到验证码?
        <TapGuard onTap={() => void appRouter().push('/contact_customer')}>联系客服</TapGuard>
      </p>
      <TapGuard className={styles.resend} disabled={secondsLeft > 0} onTap={() => viewModel.resendSmsCode()}>
        {secondsLeft > 0 ? `${secondsLeft}s` : '重发'}
      </TapGuard>
    </LoginStepPage>
  )
}
