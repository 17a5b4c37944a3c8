import type { ComponentType } from 'react'
import type { LoginType } from '../../../shared/records/loginType'
import { appRouter } from '../../core/router'
import { single } from '../../core/single'
import type { MXAuthInfo } from '../account/MXAuthInfo'
import { onLoginAuthorized } from './afterLogin'
import { type AgreementLink, agreementLink } from './agreements'
import { type CodeBodyProps, CodeEntryBody } from './CodeEntryBody'
import { LoginBackground } from './LoginBackground'
import { type LoginButtonStyle, loginButtonStyles } from './loginButtons'
import { loginSettings } from './OneTapCarrier'
import { type PhoneBodyProps, PhoneEntryBody } from './PhoneEntryBody'
import { askPrivacyConsent, type PrivacyDialogResult } from './PrivacyConsentPrompt'

interface LoginConfig {
  agreements: AgreementLink[]
  buttonStyles: LoginButtonStyle[]
  /** What the pages for a number and for a code show. */
  PhoneBody: ComponentType<PhoneBodyProps>
  CodeBody: ComponentType<CodeBodyProps>
  Background: ComponentType
  Header: ComponentType
  /** What the ways to sign in need, by name. */
  settings: Map<string, object>
  openContact(): void
  askPrivacyConsent(): Promise<PrivacyDialogResult>
  /** Opens the account. False when that can't be done. */
  onAuthorized(authInfo: MXAuthInfo, type: LoginType): Promise<boolean>
}

/** How this app dresses the way into an account, and what follows. */
export const loginConfig = single(
  (): LoginConfig => ({
    agreements: [agreementLink('privacy'), agreementLink('user')],
    buttonStyles: loginButtonStyles,
    PhoneBody: PhoneEntryBody,
    CodeBody: CodeEntryBody,
    Background: LoginBackground,
    Header: () => null,
    settings: loginSettings(),
    openContact: () => void appRouter().push('/contact_customer'),
    askPrivacyConsent,
    onAuthorized: onLoginAuthorized,
  }),
)
