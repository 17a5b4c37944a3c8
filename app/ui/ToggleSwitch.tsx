import { classes } from './classes'
import styles from './ToggleSwitch.module.css'

interface Props {
  label: string
  value: boolean
  /** Given the opposite; the switch shows what its owner says. */
  onChange(value: boolean): void
  isSmall?: boolean
}

export function ToggleSwitch({ label, value, onChange, isSmall }: Props) {
  return (
    <button
      type="button"
      role="switch"
      aria-checked={value}
      aria-label={label}
      className={classes(styles.track, isSmall && styles.small)}
      onClick={() => onChange(!value)}
    />
  )
}
