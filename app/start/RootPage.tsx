import { definePage } from '../core/router'
import background from '../ui/pictures/start-background.svg'
import title from '../ui/pictures/start-title.svg'
import styles from './RootPage.module.css'
import { RootViewModel } from './RootViewModel'

/** The start picture. */
function RootPage() {
  return (
    <main className={styles.page}>
      <img src={background} alt="" className={styles.background} />
      <img src={title} alt="啾朵口袋" width={260} height={300} className={styles.title} />
    </main>
  )
}

export const rootPage = definePage({ viewModel: () => new RootViewModel(), view: RootPage })
