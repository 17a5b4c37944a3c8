import type { MultipleBillWayModel } from '../../../../shared/records/billChoices'
import mascot from '../../../ui/pictures/mascot-head.svg'
import scan from '../../../ui/pictures/scan-bills.svg'
import styles from './StepPictures.module.css'

/** Where to tap, one after another. */
export function TapsPicture({ taps }: { taps: readonly string[] }) {
  return (
    <div className={styles.taps} aria-hidden="true">
      {taps.map((tap, index) => (
        <div key={tap}>
          <i />
          <i />
          <b>{tap}</b>
          <i />
          <small>{index + 1}</small>
        </div>
      ))}
    </div>
  )
}

/** Roughly as each kind of app shows its list; what came in stands last. */
const lists: Record<MultipleBillWayModel['name'], { title: string; rows: readonly string[] }> = {
  wechat: { title: '全部账单', rows: ['早餐', '地铁', '超市', '红包'] },
  alipay: { title: '账单', rows: ['外卖', '打车', '话费', '退款'] },
  bankCard: { title: '收支明细', rows: ['刷卡消费', '水电费', '快捷支付', '工资'] },
}

/** The part of the list that a screenshot should show. */
export function ListPicture({ way: { name } }: { way: MultipleBillWayModel }) {
  const { title, rows } = lists[name]
  return (
    <div className={styles.frame} aria-hidden="true">
      <div className={`${styles.list} ${styles[name]}`}>
        <strong>{title}</strong>
        {rows.map((row, index) => (
          <p key={row}>
            <i />
            <span>
              {row}
              <small>12月{8 - index}日 09:12</small>
            </span>
            <b>{index === rows.length - 1 ? '+35.80' : `-${(index + 1) * 4}.00`}</b>
          </p>
        ))}
      </div>
      <em>名称、时间、金额都要在图里</em>
    </div>
  )
}

/** Back here, with the screenshot. */
export function ReturnPicture() {
  return (
    <div className={styles.back} aria-hidden="true">
      <img src={scan} alt="" width={56} height={56} />
      <i />
      <img src={mascot} alt="" width={56} height={56} />
    </div>
  )
}
