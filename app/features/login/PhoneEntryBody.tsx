import { useRef, useState } from 'react'
import { PrimaryButton, ShadowCard } from '../../ui/buttons'
import { classes } from '../../ui/classes'
import { showToast } from '../../ui/toast'
import { formatPhoneNumber, isMainlandMobileNumber, phoneDigits } from '../account/phoneNumber'
import styles from './PhoneEntryBody.module.css'

export interface PhoneBodyProps {
  isBind: boolean
  /** The number that is bound so far. */
  phone: string
  /** Takes the digits. */
  onNext(phone: string): unknown
}

export function PhoneEntryBody({ isBind, phone, onNext }: PhoneBodyProps) {
  const [text, setText] = useState(() => formatPhoneNumber(phone))
  const isValid = isMainlandMobileNumber(text)
  const field = useRef<HTMLInputElement>(null)
  const next = () => {
    if (!isValid) return showToast('请输入手机号', { replace: true })
    field.current?.blur()
    return onNext(phoneDigits(text))
  }
  return (
    <>
      {isBind && <p className="medium15_999999">防止数据丢失</p>}
      <ShadowCard className={styles.field}>
        <span>+86</span>
        <input
          ref={field}
          aria-label="手机号"
          placeholder="请输入手机号"
          type="tel"
          autoComplete="tel-national"
          value={text}
          onChange={({ target }) => {
            const shown = formatPhoneNumber(target.value)
            setText(shown)
            // The number is complete: the keyboard makes room for the button.
            if (isMainlandMobileNumber(shown)) target.blur()
          }}
          onKeyDown={(event) => event.key === 'Enter' && event.currentTarget.blur()}
        />
      </ShadowCard>
      <PrimaryButton className={classes(styles.next, !isValid && styles.waiting)} onTap={next}>
        下一步
      </PrimaryButton>
    </>
  )
}
