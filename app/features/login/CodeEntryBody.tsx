import { useEffect, useRef, useState } from 'react'
import { appRouter } from '../../core/router'
import { onScreenKeyboard } from '../../host/onScreenKeyboard'
import { classes } from '../../ui/classes'
import edit from '../../ui/icons/edit.svg'
import { pointsOf } from '../../ui/screen'
import { TapGuard } from '../../ui/TapGuard'
import { useObservable } from '../../ui/useObservable'
import styles from './CodeEntryBody.module.css'
import { codeLength, typedCode } from './smsCodes'

const cells = Array.from({ length: codeLength }, (_, index) => index)

export interface CodeBodyProps {
  isBind: boolean
  /** The digits of the number that the code went to. */
  phone: string
  /** Until another code may be asked for. */
  secondsLeft: number
  /** The code as a developer's server tells it, else empty. */
  hint: string
  /** Takes the six digits. The field waits for the answer, and is empty afterwards. */
  onCompleted(code: string): Promise<void>
  onResend(): unknown
}

export function CodeEntryBody({ phone, secondsLeft, hint, onCompleted, onResend }: CodeBodyProps) {
  const [code, setCode] = useState('')
  const [isChecking, setIsChecking] = useState(false)
  const field = useRef<HTMLInputElement>(null)
  const keyboard = useObservable(onScreenKeyboard())
  useEffect(() => field.current?.focus({ preventScroll: true }), [])

  const type = async (text: string) => {
    if (isChecking) return
    const typed = typedCode(text)
    setCode(typed)
    if (typed.length < codeLength) return
    setIsChecking(true)
    await onCompleted(typed)
    setIsChecking(false)
    setCode('')
  }
  return (
    <>
      <p className={classes(styles.sentTo, 'regular14_666666')}>
        已将验证码发送至{phone}
        <TapGuard aria-label="修改手机号" onTap={() => appRouter().pop()}>
          <img src={edit} alt="" width={18} height={18} />
        </TapGuard>
      </p>
      <div className={classes(styles.cells, isChecking && styles.checking)}>
        {cells.map((index) => (
          <span key={index} className={classes('figure', index === code.length && styles.next)}>
            {index < code.length ? <b>{code[index]}</b> : hint[index]}
          </span>
        ))}
        <input
          ref={field}
          aria-label="验证码"
          aria-busy={isChecking}
          inputMode="numeric"
          autoComplete="one-time-code"
          value={code}
          onChange={(event) => void type(event.target.value)}
        />
      </div>
      <p className={classes(styles.help, 'regular14_999999')}>
        收不到验证码?
        <TapGuard onTap={() => void appRouter().push('/contact_customer')}>联系客服</TapGuard>
      </p>
      <TapGuard
        className={styles.resend}
        style={keyboard.height > 0 ? { marginBottom: pointsOf(keyboard.covers) } : undefined}
        disabled={secondsLeft > 0}
        onTap={onResend}
      >
        {secondsLeft > 0 ? `${secondsLeft}s` : '重发'}
      </TapGuard>
    </>
  )
}
