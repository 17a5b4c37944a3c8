import { useRef, useState } from 'react'
import { captureElement } from '../../captureElement'
import { downloadFile } from '../downloadFile'
import { PhonePage } from '../PhonePage'
import { clockNow, type PaymentApp, paymentsOnScreen, screensOf, sumsOf } from './billLists'
import styles from './PaymentAppPage.module.css'

/** The bill list of a payment app, to be captured as people do. */
export function PaymentAppPage({ app }: { app: PaymentApp }) {
  const [screen, setScreen] = useState(0)
  const list = useRef<HTMLDivElement>(null)
  const capture = async () => {
    const picture = await captureElement(list.current)
    if (picture) downloadFile(picture, `${app.name}账单${screen + 1}.png`)
  }
  return (
    <PhonePage label={app.name} title={app.name}>
      <div className={styles.actions}>
        <button type="button" onClick={capture}>
          截图
        </button>
        <button type="button" disabled={screen === 0} onClick={() => setScreen(screen - 1)}>
          往上翻
        </button>
        <button type="button" disabled={screen === screensOf(app) - 1} onClick={() => setScreen(screen + 1)}>
          往下翻
        </button>
      </div>
      <div ref={list} className={styles.screen}>
        <PaymentList app={app} screen={screen} />
      </div>
    </PhonePage>
  )
}

function PaymentList({ app, screen }: { app: PaymentApp; screen: number }) {
  const { spent, got } = sumsOf(app)
  let lastHead = ''
  return (
    <>
      <div className={styles.status}>
        <span>{clockNow()}</span>
        <span>5G 86%</span>
      </div>
      <div className={styles.title}>{app.title}</div>
      {paymentsOnScreen(app, screen).map((payment) => {
        const head = app.headOf(payment.day)
        const isNew = head !== lastHead
        lastHead = head
        return (
          <div key={`${payment.day} ${payment.time}`}>
            {isNew && (
              <div className={styles.head}>
                <strong>{head}</strong>
                {head.endsWith('月') && (
                  <span>
                    支出 ¥{spent} 收入 ¥{got}
                  </span>
                )}
              </div>
            )}
            <div className={styles.payment}>
              <i style={{ background: payment.amount > 0 ? '#f2a64a' : '#5ba7e8' }}>{[...payment.name][0]}</i>
              <div>
                <span>{payment.name}</span>
                <small>{app.lineOf(payment, payment.day)}</small>
              </div>
              <b className={payment.amount > 0 ? styles.income : undefined}>{app.amountOf(payment.amount)}</b>
            </div>
          </div>
        )
      })}
    </>
  )
}
