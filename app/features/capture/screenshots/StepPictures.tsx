import { classes } from '../../../ui/classes'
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

const rows = ['早餐', '地铁', '超市', '退款']

/** The part of the list that a screenshot should show. */
export function ListPicture() {
  return (
    <div className={styles.frame} aria-hidden="true">
      <div className={styles.list}>
        <strong>账单</strong>
        {rows.map((row, index) => (
          <p key={row}>
            <i className={classes(index === rows.length - 1 && styles.gain)} />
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
