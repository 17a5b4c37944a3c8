import { classes } from './classes'
import failed from './icons/status-failed.svg'
import succeed from './icons/status-succeed.svg'
import styles from './StatusPanel.module.css'

const icons = { succeed, failed, loading: null }

/** A turning ring over a line of text: something goes on, or has ended. */
export function StatusPanel({ text, ring }: { text: string; ring: keyof typeof icons }) {
  const icon = icons[ring]
  return (
    <div className={styles.panel}>
      <div className={styles.status}>
        <div className={classes(styles.ring, styles[ring])} />
        {icon && <img src={icon} alt="" width={26} height={26} />}
      </div>
      {text && <p className="medium17_333333">{text}</p>}
    </div>
  )
}
