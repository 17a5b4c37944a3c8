import type { ReactNode } from 'react'
import { popPage, RoundCloseButton } from './buttons'
import { LoadStatePageScaffold } from './LoadStatePageScaffold'
import styles from './TitledPageScaffold.module.css'

interface Props {
  title: string
  children: ReactNode
  actions?: ReactNode
  /** Below the part that scrolls. */
  footer?: ReactNode
  /** Instead of leaving the page. */
  onBack?: () => void
  /** A cross in place of the arrow. */
  closeIcon?: boolean
}

/** A page with a title and the way back above a part that scrolls. */
export function TitledPageScaffold({ title, children, actions, footer, onBack, closeIcon }: Props) {
  return (
    <LoadStatePageScaffold
      title={title}
      actions={actions}
      onBack={onBack}
      {...(closeIcon && { leading: <RoundCloseButton onTap={onBack ?? popPage} /> })}
    >
      <div className={styles.body}>{children}</div>
      {footer}
    </LoadStatePageScaffold>
  )
}
