import { ButlerAvatarView } from '../../ButlerAvatarView'
import styles from './bubbles.module.css'
import rowStyles from './ChatRow.module.css'

export function KeeperAnsweringIndicator() {
  return (
    <div className={rowStyles.row} style={{ marginTop: 16 }} role="status" aria-label="小管家正在回复">
      <span className={rowStyles.avatar}>
        <ButlerAvatarView size={28} />
      </span>
      <div className={`${styles.bubble} ${styles.busy}`}>
        <i />
        <i />
        <i />
      </div>
    </div>
  )
}
