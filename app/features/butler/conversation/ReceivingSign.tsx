import styles from './ReceivingSign.module.css'

/** In place of the butler, over a chat that isn't connected yet. */
export const ReceivingSign = () => (
  <div className={styles.sign} role="status">
    <i aria-hidden>…</i>
    接收中
  </div>
)
