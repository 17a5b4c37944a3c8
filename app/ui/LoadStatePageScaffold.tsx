import type { ReactNode } from 'react'
import { onScreenKeyboard } from '../host/onScreenKeyboard'
import { RoundBackButton, SecondaryButton } from './buttons'
import { classes } from './classes'
import { LayoutStyle } from './LayoutStyle'
import styles from './LoadStatePageScaffold.module.css'
import { useLoadFailure } from './loadFailure'
import mascot from './pictures/mascot.svg'
import { pointsOf } from './screen'
import { useObservable } from './useObservable'

export type NetLoadState = 'loading' | 'done' | 'error'

export interface LoadStateProps {
  loadState?: NetLoadState | undefined
  /** Behind the button of a page that couldn't be loaded. */
  onRetry?: (() => unknown) | undefined
}

interface Props extends LoadStateProps {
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
  /** The body ends above the phone's lower edge, where a bar of the system may lie. */
  hasBottomInset?: boolean
  /** The body ends above the phone's keyboard. */
  resizesForKeyboard?: boolean
  isBarAtTop?: boolean
  barHeight?: number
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
  hasBottomInset,
  resizesForKeyboard,
  isBarAtTop,
  barHeight,
  loadState = 'done',
  onRetry,
  children,
}: Props) {
  const { covers } = useObservable(onScreenKeyboard())
  const bottom = resizesForKeyboard ? pointsOf(covers) : undefined
  return (
    <main className={styles.page} style={{ background }} aria-label={title}>
      {backdrop}
      <header className={classes(styles.bar, isBarAtTop && styles.atTop)} style={{ height: barHeight }}>
        <div>{leading}</div>
        {titleView ?? <h1 className="medium14_333333">{title}</h1>}
        <div className={styles.actions}>{actions}</div>
      </header>
      <div
        className={classes(styles.body, styles[layout.name], hasBottomInset && styles.inset)}
        style={{ top: bodyTop, bottom }}
      >
        {loadState === 'done' ? (
          children
        ) : (
          <LoadStateView hasFailed={loadState === 'error'} retry={onRetry} />
        )}
      </div>
    </main>
  )
}

/** In place of what is still to come, or didn't come. */
export function LoadStateView({
  hasFailed,
  retry,
}: {
  hasFailed: boolean
  retry: (() => unknown) | undefined
}) {
  useLoadFailure(hasFailed)
  return (
    <div className={styles.state} role="status">
      <img src={mascot} alt="" width={147} height={169} className={hasFailed ? undefined : styles.hopping} />
      <p className="regular15_666666">{hasFailed ? '加载失败' : '数据加载中'}</p>
      {hasFailed && retry && (
        <SecondaryButton className={styles.retry} onTap={retry}>
          重试
        </SecondaryButton>
      )}
    </div>
  )
}
