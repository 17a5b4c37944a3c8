import { appRouter } from '../../core/router'
import { loginRoutePath } from './loginRoutes'

export const AgreementType = {
  privacy: { label: '隐私政策', page: 'assets/htmls/androidPrivacyAgreement.html' },
  user: { label: '用户协议', page: 'assets/htmls/androidUserAgreement.html' },
} as const
export type AgreementType = keyof typeof AgreementType

export interface AgreementLink {
  /** The title in its brackets. */
  text: string
  /** A document of the app, or a web address. */
  page: string
  color: string
}

export function agreementLink(type: AgreementType): AgreementLink {
  const { label, page } = AgreementType[type]
  return { text: `《${label}》`, page, color: '#4881B5' }
}

export function openAgreement({ text, page }: AgreementLink): void {
  void appRouter().push(loginRoutePath('privacy'), { title: text, page })
}

export function openAgreementPage(type: AgreementType): void {
  const { label: text, page } = AgreementType[type]
  openAgreement({ ...agreementLink(type), text, page })
}
