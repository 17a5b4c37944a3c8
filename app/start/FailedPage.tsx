import { appRouter } from '../core/router'
import { PrimaryButton, popPage } from '../ui/buttons'
import sleeping from '../ui/pictures/mascot-sleeping.svg'
import styles from './FailedPage.module.css'

/** In the place of a page that can't be drawn. From the last one there is no way back, only another try. */
export function FailedPage({ retry }: { retry(): void }) {
  const hasWayBack = appRouter().getSnapshot().length > 1
  return (
    <main className={styles.page}>
      <img src={sleeping} alt="" width={216} height={180} />
      <p className="medium15_333333">这个页面打了个盹，请稍后再试~</p>
      <PrimaryButton onTap={hasWayBack ? popPage : retry}>{hasWayBack ? '返回' : '重试'}</PrimaryButton>
    </main>
  )
}
