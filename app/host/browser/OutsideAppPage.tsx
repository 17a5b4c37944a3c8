import { isWebAddress } from '../../core/webRoute'
import { closeHostPage } from './hostPage'
import styles from './OutsidePage.module.css'

/** The app that the address has opened. */
export function OutsideAppPage({ address }: { address: string }) {
  return (
    <main className={styles.app} aria-label="另一个应用">
      <h1>已打开另一个应用</h1>
      <p>{address}</p>
      {isWebAddress(address) && (
        <a href={address} target="_blank" rel="noreferrer">
          在新窗口查看
        </a>
      )}
      <button type="button" onClick={closeHostPage}>
        返回啾朵口袋
      </button>
    </main>
  )
}
