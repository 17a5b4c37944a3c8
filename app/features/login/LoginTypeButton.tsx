import { TapGuard } from '../../ui/TapGuard'
import styles from './LoginTypeButton.module.css'
import type { LoginButtonStyle } from './loginButtons'

const colors: Record<string, string> = {
  wechat: '#83BB5B',
  qq: '#7ABAEC',
  phone: '#FFFFFF',
}

interface Props {
  style: LoginButtonStyle
  onTap(): unknown
}

/** The wide button of one way to sign in. */
export function LoginTypeButton({ style, onTap }: Props) {
  const { type, icon, color = colors[type.name] ?? '#444444', textColor, border = 'none' } = style
  return (
    <TapGuard className={styles.button} style={{ background: color, color: textColor, border }} onTap={onTap}>
      <img src={icon} alt="" width={24} height={24} />
      {type.label}
    </TapGuard>
  )
}
