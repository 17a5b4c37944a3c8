import nothing from '../../ui/pictures/wallet.svg'
import styles from './AssetEmptyView.module.css'

/** Where accounts would stand, or what has moved one. */
export function AssetEmptyView({ top }: { top: number }) {
  return (
    <div className={styles.empty} style={{ paddingTop: top }}>
      <img src={nothing} alt="" width={96} height={96} />
      <p className="regular15_999999">{'还没有资产账户的信息哦~\n快去添加吧!'}</p>
    </div>
  )
}
