import { LoginType } from '../../../shared/records/loginType'
import qq from '../../ui/icons/chat-qq.svg'
import wechat from '../../ui/icons/chat-wechat.svg'
import phone from '../../ui/icons/login-phone.svg'

export interface LoginButtonStyle {
  type: LoginType
  icon: string
  color: string
  textColor: string
  border?: string
}

/** The ways to sign in that are offered. Signing in with Apple is for phones that have it. */
export const loginButtons = {
  wechat: { type: LoginType.wechat, icon: wechat, color: '#7BD23D', textColor: '#FFFFFF' },
  qq: { type: LoginType.qq, icon: qq, color: '#61B5F8', textColor: '#FFFFFF' },
  phone: {
    type: LoginType.phone,
    icon: phone,
    color: '#FFFFFF',
    textColor: '#333333',
    border: '1px solid #333333',
  },
} satisfies Record<string, LoginButtonStyle>
