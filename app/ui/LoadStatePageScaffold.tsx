import type { ReactNode } from 'react'
import { RoundBackButton, SecondaryButton } from './buttons'
import { classes } from './classes'
import { LayoutStyle } from './LayoutStyle'
import styles from './LoadStatePageScaffold.module.css'
import mascot from './pictures/mascot.svg'

export type NetLoadState = 'loading' | 'done' | 'error'

interface Props {
  title: string
  /** In place of the title's text. */
  titleView?: ReactNode
  /** Of the left button; without it the page is closed. */
  onBack?: (() => void) | undefined
  /** In place of the back button; `null` for none. */
  leading?: ReactNode
  /** At the right end of the bar. */
  actions?: ReactNode
  /** Below the body, over the whole page. */
  backdrop?: ReactNode
  background?: string
  /** Where the body begins. */
  layout?: LayoutStyle
  /** With the custom layout: its distance from the top. */
  bodyTop?: number
  loadState?: NetLoadState
  /** Behind the button of a page that couldn't be loaded. */
  onRetry?: () => unknown
  children: ReactNode
}

/** The frame of a page: its title bar over a body that may still be loading. */
export function LoadStatePageScaffold({
  title,
  titleView,
  onBack,
  leading = <RoundBackButton onTap={onBack} />,
  actions,
  backdrop,
  background,
  layout = LayoutStyle.fromAppBarBottom,
  bodyTop,
  loadState = 'done',
  onRetry,
  children,
}: Props) {
  return (
    <main className={styles.page} style={{ background }} aria-label={title}>
      {backdrop}
      <div className={classes(styles.body, styles[layout.name])} style={{ top: bodyTop }}>
        {loadState === 'done' ? (
          children
        ) : (
          <LoadStateView hasFailed={loadState === 'error'} retry={onRetry} />
        )}
      </div>
      <header className={styles.bar}>
        <div>{leading}</div>
        {titleView ?? <h1 className="medium14_333333">{title}</h1>}
        <div className={styles.actions}>{actions}</div>
      </header>
    </main>
  )
}

function LoadStateView({ hasFailed, retry }: { hasFailed: boolean; retry: (() => unknown) | undefined }) {
  return (
    <div className={styles.state} role="status">
      <img src={mascot} alt="" width={147} height={147} className={hasFailed ? undefined : styles.hopping} />
      <p className="regular15_666666">{hasFailed ? '加载失败' : '数据加载中'}</p>
      {hasFailed && retry && (
        <SecondaryButton className={styles.retry} onTap={retry}>
          重试
        </SecondaryButton>
      )}
    </div>
  )
}
