import { TapGuard } from '../../../ui/TapGuard'
import styles from './TitleAction.module.css'

/** A word at the end of a page's title bar. */
export function TitleAction({ children, onTap }: { children: string; onTap(): unknown }) {
  return (
    <TapGuard className={styles.action} onTap={onTap}>
      {children}
    </TapGuard>
  )
}
