import { useEffect, useState } from 'react'
import { formatDate } from '../../../../shared/dates'
import alipay from '../../../ui/icons/alipay.svg'
import bank from '../../../ui/icons/bank-card.svg'
import wechat from '../../../ui/icons/chat-wechat.svg'
import remove from '../../../ui/icons/remove-badge.svg'
import mascot from '../../../ui/pictures/mascot-head.svg'
import { TapGuard } from '../../../ui/TapGuard'
import { useObservable } from '../../../ui/useObservable'
import { hasExited } from '../../exitApp'
import { openApp } from '../links'
import { openPaymentApp } from '../paymentApps/openPaymentApp'
import { addEmptyWidget } from './emptyWidget'
import styles from './HomeScreenPage.module.css'
import { HomeScreenWidget } from './HomeScreenWidget'
import { placedSetting, readPlaced, takeWidgetAway } from './placedWidgets'
import { useAppWidgets } from './useAppWidgets'

const apps: [name: string, icon: string, open: () => void][] = [
  ['微信', wechat, () => openPaymentApp('wechat')],
  ['支付宝', alipay, () => openPaymentApp('alipay')],
  ['银行', bank, () => openPaymentApp('bank')],
  ['啾朵口袋', mascot, () => openApp()],
]

/** The phone's home screen: what its owner sees before and after the app. */
export function HomeScreenPage() {
  const content = useAppWidgets()
  const widgets = readPlaced(useObservable(placedSetting))
  const [isEditing, setEditing] = useState(false)
  return (
    <main className={styles.screen} aria-label="主屏幕">
      <div className={styles.scroll}>
        <Clock />
        <div className={styles.widgets}>
          {widgets.map((widget) => (
            <div key={widget.widgetId} className={styles.place}>
              <div inert={isEditing}>
                <HomeScreenWidget widget={widget} content={content} />
              </div>
              {isEditing && (
                <button
                  type="button"
                  className={styles.remove}
                  aria-label="移除小组件"
                  onClick={() => takeWidgetAway(widget.widgetId)}
                >
                  <img src={remove} alt="" width={24} height={24} />
                </button>
              )}
            </div>
          ))}
        </div>
        <div className={styles.tools}>
          {isEditing && (
            <>
              <TapGuard onTap={() => addEmptyWidget('small')}>添加小组件</TapGuard>
              <TapGuard onTap={() => addEmptyWidget('middle')}>添加中组件</TapGuard>
            </>
          )}
          <button type="button" onClick={() => setEditing(!isEditing)}>
            {isEditing ? '完成' : '编辑主屏幕'}
          </button>
        </div>
      </div>
      {useObservable(hasExited) && <p className={styles.note}>啾朵口袋已退出</p>}
      <nav className={styles.dock}>
        {apps.map(([name, icon, open]) => (
          <TapGuard key={name} className={styles.app} onTap={open}>
            <img src={icon} alt="" />
            {name}
          </TapGuard>
        ))}
      </nav>
    </main>
  )
}

function Clock() {
  const [now, setNow] = useState(() => new Date())
  useEffect(() => {
    const timer = setInterval(() => setNow(new Date()), 1000)
    return () => clearInterval(timer)
  }, [])
  return (
    <header className={styles.clock}>
      <time>{formatDate(now, 'HH:mm')}</time>
      <span>{now.toLocaleDateString('zh-CN', { month: 'long', day: 'numeric', weekday: 'long' })}</span>
    </header>
  )
}
