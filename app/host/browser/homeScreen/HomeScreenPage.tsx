import { useState } from 'react'
import { formatDate } from '../../../../shared/dates'
import icon from '../../../ui/pictures/mascot-head.svg'
import { TapGuard } from '../../../ui/TapGuard'
import { useObservable } from '../../../ui/useObservable'
import { hasExited } from '../../exitApp'
import { addEmptyWidget } from './emptyWidget'
import styles from './HomeScreenPage.module.css'
import { HomeScreenWidget } from './HomeScreenWidget'
import { openApp } from './openApp'
import { placedSetting, readPlaced, type WidgetSize } from './placedWidgets'
import { useAppWidgets } from './useAppWidgets'

/** The phone's home screen: what its owner sees before and after the app. */
export function HomeScreenPage() {
  const content = useAppWidgets()
  const widgets = readPlaced(useObservable(placedSetting))
  const now = new Date()
  return (
    <main className={styles.screen} aria-label="主屏幕">
      <div className={styles.scroll}>
        <header className={styles.clock}>
          <time>{formatDate(now, 'HH:mm')}</time>
          <span>{now.toLocaleDateString('zh-CN', { month: 'long', day: 'numeric', weekday: 'long' })}</span>
        </header>
        <div className={styles.widgets}>
          {widgets.map((widget) => (
            <HomeScreenWidget key={widget.widgetId} widget={widget} content={content} />
          ))}
        </div>
        <AddWidget />
      </div>
      {useObservable(hasExited) && <p className={styles.note}>啾朵口袋已退出</p>}
      <nav className={styles.dock}>
        <TapGuard className={styles.app} onTap={() => openApp()}>
          <img src={icon} alt="" width={60} height={60} />
          啾朵口袋
        </TapGuard>
      </nav>
    </main>
  )
}

const sizes: [WidgetSize, string][] = [
  ['small', '小组件'],
  ['middle', '中组件'],
]

function AddWidget() {
  const [isOpen, setOpen] = useState(false)
  if (!isOpen)
    return (
      <button type="button" className={styles.add} onClick={() => setOpen(true)}>
        添加小组件
      </button>
    )
  return (
    <div className={styles.sizes}>
      {sizes.map(([size, name]) => (
        <TapGuard key={size} className={styles.add} onTap={() => addEmptyWidget(size)}>
          {name}
        </TapGuard>
      ))}
    </div>
  )
}
