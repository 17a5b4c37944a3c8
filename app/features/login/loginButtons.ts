import { LoginType } from '../../../shared/records/loginType'
import qq from '../../ui/icons/chat-qq.svg'
import wechat from '../../ui/icons/chat-wechat.svg'
import apple from '../../ui/icons/login-apple.svg'
import phone from '../../ui/icons/login-phone.svg'

export interface LoginButtonStyle {
  type: LoginType
  icon: string
  /** The type's own colour unless given. */
  color?: string
  textColor: string
  border?: string
}

export const loginButtonStyles: LoginButtonStyle[] = [
  { type: LoginType.apple, icon: apple, color: '#333333', textColor: '#FFFFFF' },
  { type: LoginType.wechat, icon: wechat, color: '#7BD23D', textColor: '#FFFFFF' },
  { type: LoginType.qq, icon: qq, color: '#61B5F8', textColor: '#FFFFFF' },
  {
    type: LoginType.phone,
    icon: phone,
    color: '#FFFFFF',
    textColor: '#333333',
    border: '1px solid #333333',
  },
]

/** Signing in with Apple is for phones that have it. */
export const isOffered = ({ type }: LoginButtonStyle) => type !== LoginType.apple
