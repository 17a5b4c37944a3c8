import type { Observable } from '../../core/Observable'
import unchecked from '../../ui/icons/checkbox-off.svg'
import checked from '../../ui/icons/checkbox-on.svg'
import { TapGuard } from '../../ui/TapGuard'
import { useObservable } from '../../ui/useObservable'
import { openAgreementPage } from './agreements'
import styles from './ConsentLine.module.css'

/** The box to tick before a sign-in, with the two agreements. */
export function ConsentLine({ ticked }: { ticked: Observable<boolean> }) {
  const isTicked = useObservable(ticked)
  const toggle = () => {
    ticked.value = !isTicked
  }
  return (
    <div className={styles.line}>
      <label>
        <input type="checkbox" checked={isTicked} onChange={toggle} />
        <img src={isTicked ? checked : unchecked} alt="" width={18} height={18} />
        阅读并同意
      </label>
      <TapGuard onTap={() => openAgreementPage('privacy')}>《隐私政策》</TapGuard>与
      <TapGuard onTap={() => openAgreementPage('user')}>《用户协议》</TapGuard>
    </div>
  )
}
