import type { AppWidgetType } from '../../../../shared/records/widget'
import { closeHostPage } from '../hostPage'
import { HomeScreenWidget } from './HomeScreenWidget'
import styles from './PlaceWidgetPage.module.css'
import { useAppWidgets } from './useAppWidgets'

interface Props {
  type: AppWidgetType
  id: number
  place(): void
}

/** The phone asks over the app whether it may put a widget on the home screen. */
export function PlaceWidgetPage({ type, id, place }: Props) {
  const confirm = () => {
    place()
    closeHostPage()
  }
  return (
    <main className={styles.page} aria-label="添加到主屏幕">
      <button type="button" className={styles.beside} aria-label="关闭" onClick={closeHostPage} />
      <section className={styles.sheet}>
        <h1>添加到主屏幕？</h1>
        <div inert>
          <HomeScreenWidget widget={{ widgetId: '', size: type.family, id }} content={useAppWidgets()} />
        </div>
        <div className={styles.answers}>
          <button type="button" onClick={closeHostPage}>
            取消
          </button>
          <button type="button" onClick={confirm}>
            添加
          </button>
        </div>
      </section>
    </main>
  )
}
