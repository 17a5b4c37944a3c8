import { enumeration, type MemberOf } from '../enumeration'

/** The ways to sign in. `platform` is the phone's number for the app behind one. */
export const LoginType = enumeration('LoginType', {
  apple: { label: '通过Apple登录', platform: 2 },
  wechat: { label: '微信登录', platform: 0 },
  qq: { label: 'QQ登录', platform: 1 },
  phone: { label: '手机号登录', platform: 3 },
})
export type LoginType = MemberOf<typeof LoginType>
