import { BaseViewModel } from '../../core/BaseViewModel'
import { isWebAddress } from '../../core/webRoute'
import { LoadStatePageScaffold } from '../../ui/LoadStatePageScaffold'
import styles from './AgreementPage.module.css'
import { agreementDocument } from './agreementDocuments'

export class AgreementViewModel extends BaseViewModel {
  constructor(
    readonly title: string,
    /** A document of the app, or a web address. */
    readonly page: string,
  ) {
    super()
  }
}

export function AgreementPage({ viewModel: { title, page } }: { viewModel: AgreementViewModel }) {
  const source = isWebAddress(page) ? { src: page } : { srcDoc: agreementDocument(page) ?? '' }
  return (
    <LoadStatePageScaffold
      title={title}
      titleView={<h1 className={styles.title}>{title}</h1>}
      background="white"
    >
      <iframe {...source} sandbox="" title={title} className={styles.document} />
    </LoadStatePageScaffold>
  )
}
