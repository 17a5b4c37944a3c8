import { appRouter } from '../../core/router'
import { packageText } from '../../core/texts/packageTexts'
import { classes } from '../../ui/classes'
import { TapGuard } from '../../ui/TapGuard'
import { useObservable } from '../../ui/useObservable'
import styles from './RecordsEntry.module.css'
import { sopStore } from './SopStore'

/** The way to what was sent. A red dot says that an answer waits there. */
export function RecordsEntry({ className, onBack }: { className: string | undefined; onBack?(): unknown }) {
  const hasNewReply = useObservable(sopStore().hasNewReply)
  const open = async () => {
    await appRouter().push('/sop_home/sop_recored')
    onBack?.()
  }
  return (
    <TapGuard className={classes(styles.entry, className)} onTap={open}>
      {packageText('mx_sop', 'sopReocrd')}
      {hasNewReply && <i className={styles.dot} role="img" aria-label="有新回复" />}
    </TapGuard>
  )
}
