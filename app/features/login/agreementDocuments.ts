import { manifestValue } from '../../core/manifest'
import agreementPage from './agreementPage.html?raw'
import { AgreementType } from './agreements'
import privacyPolicy from './privacyPolicy.html?raw'
import userAgreement from './userAgreement.html?raw'

/** The documents that come with the app. */
const documents = [
  { ...AgreementType.privacy, text: privacyPolicy },
  { ...AgreementType.user, text: userAgreement },
]

/** Nothing for an address that is no document of the app. */
export function agreementDocument(page: string): string | undefined {
  const document = documents.find((one) => one.page === page)
  return (
    document &&
    agreementPage
      .replaceAll('{{title}}', document.label)
      .replace('{{text}}', () => document.text)
      .replaceAll('{{contactMail}}', manifestValue('contact/mail'))
  )
}
