import { classes } from '../../../ui/classes'
import styles from './FeatureCountBadge.module.css'

/** How many are unread; nothing for none. */
export function FeatureCountBadge({ count, className }: { count: number; className?: string | undefined }) {
  if (count < 1) return null
  return <span className={classes(styles.badge, className)}>{count < 100 ? count : '99+'}</span>
}
