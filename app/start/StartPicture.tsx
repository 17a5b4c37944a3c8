import background from '../ui/pictures/start-background.svg'
import title from '../ui/pictures/start-title.svg'
import styles from './StartPicture.module.css'

/** Stands on the screen from the first moment until the app knows which page to open. */
export function StartPicture() {
  return (
    <main className={styles.page}>
      <img src={background} alt="" className={styles.background} />
      <img src={title} alt="啾朵口袋" width={260} height={300} className={styles.title} />
    </main>
  )
}

/** Before the first page: without the server there may be none for a while. */
export function ConnectingPicture() {
  return (
    <>
      <StartPicture />
      <p className={styles.late}>正在连接网络…</p>
    </>
  )
}
