import { type CSSProperties, useEffect, useRef } from 'react'
import { trackEvent } from '../../../core/analytics'
import { ToggleSwitch } from '../../../ui/ToggleSwitch'
import styles from './NotificationSwitchRow.module.css'

interface Props {
  title: string
  value: boolean
  /** For the measures of use. */
  name: string
  onChanged(value: boolean): void
  titleStyle?: string
  margin?: CSSProperties['margin'] | undefined
}

/** A switch that invites to hear of what its page is about. */
export function NotificationSwitchRow(props: Props) {
  const { title, value, name, onChanged, titleStyle = 'medium13_666666', margin } = props
  const isCounted = useRef(false)
  useEffect(() => {
    // It also runs when the page shows again.
    if (!isCounted.current) trackEvent('notice_guide_show', { show_function_name: name })
    isCounted.current = true
  }, [name])
  return (
    <div className={styles.row} style={{ margin }}>
      <span className={titleStyle}>{title}</span>
      <ToggleSwitch isSmall label={title} value={value} onChange={onChanged} />
    </div>
  )
}
