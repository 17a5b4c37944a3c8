import type { CSSProperties, ReactNode } from 'react'
import { popPage, RoundCloseButton } from './buttons'
import { LoadStatePageScaffold, type LoadStateProps } from './LoadStatePageScaffold'
import styles from './TitledPageScaffold.module.css'

interface Props extends LoadStateProps {
  title: string
  /** In place of the title's text. */
  titleView?: ReactNode
  children: ReactNode
  actions?: ReactNode
  /** A button near the upper right corner, so far from the right edge. */
  trailing?: ReactNode
  trailingRight?: number
  /** Below the part that scrolls. */
  footer?: ReactNode
  /** Instead of leaving the page. */
  onBack?: () => void
  /** A cross in place of the arrow. */
  closeIcon?: boolean
  /** The space above the body; with 0 it begins right below the bar. */
  bodyTop?: number
}

/** A page with a title and the way back above a part that scrolls. */
export function TitledPageScaffold(props: Props) {
  const {
    title,
    children,
    actions,
    trailing,
    trailingRight = 20,
    footer,
    onBack,
    closeIcon,
    bodyTop = 107,
  } = props
  const { titleView, loadState, onRetry } = props
  return (
    <LoadStatePageScaffold
      title={title}
      barHeight={36}
      titleView={titleView}
      actions={
        <>
          {actions}
          {trailing && (
            <div className={styles.trailing} style={{ right: trailingRight - 20 }}>
              {trailing}
            </div>
          )}
        </>
      }
      onBack={onBack}
      loadState={loadState}
      onRetry={onRetry}
      {...(closeIcon && { leading: <RoundCloseButton onTap={onBack ?? popPage} /> })}
    >
      <div className={styles.body} style={{ '--body-top': `${bodyTop}px` } as CSSProperties}>
        {children}
      </div>
      {footer}
    </LoadStatePageScaffold>
  )
}
