import { manifestValue } from '../../core/manifest'
import { AgreementType } from './agreements'
import privacyPolicy from './privacyPolicy.html?raw'
import userAgreement from './userAgreement.html?raw'

/** The documents that come with the app. */
const documents: Record<string, string> = {
  [AgreementType.privacy.page]: privacyPolicy,
  [AgreementType.user.page]: userAgreement,
}

/** Nothing for an address that is no document of the app. */
export function agreementDocument(page: string): string | undefined {
  return documents[page]?.replaceAll('{{contactMail}}', manifestValue('contact/mail'))
}
