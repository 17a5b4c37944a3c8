import { appRouter } from '../../core/router'

export const AgreementType = {
  privacy: { title: '隐私政策', page: 'assets/htmls/androidPrivacyAgreement.html' },
  user: { title: '用户协议', page: 'assets/htmls/androidUserAgreement.html' },
} as const
export type AgreementType = keyof typeof AgreementType

export function openAgreementPage(type: AgreementType): void {
  void appRouter().push('/mxlogin/privacyweb', AgreementType[type])
}
