import building from '../../ui/pictures/mascot-building.svg'
import styles from './ComingTab.module.css'

/** A tab whose pages are still being made. */
export function ComingTab({ title, text }: { title: string; text: string }) {
  return (
    <div className={styles.tab}>
      <img src={building} alt="" width={216} height={180} />
      <h1 className="medium17_333333">{title}</h1>
      <p className="regular14_999999">{text}</p>
    </div>
  )
}
