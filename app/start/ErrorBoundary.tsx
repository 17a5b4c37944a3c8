import { Component, type ReactNode } from 'react'
import { PrimaryButton, popPage } from '../ui/buttons'
import sleeping from '../ui/pictures/mascot-sleeping.svg'
import styles from './ErrorBoundary.module.css'
import { logGlobalError } from './errors'

/** A page that can't be drawn doesn't take the others with it. */
export class ErrorBoundary extends Component<{ children: ReactNode }, { hasFailed: boolean }> {
  override state = { hasFailed: false }

  static getDerivedStateFromError() {
    return { hasFailed: true }
  }

  override componentDidCatch(error: unknown) {
    logGlobalError(error)
  }

  override render() {
    if (!this.state.hasFailed) return this.props.children
    return (
      <main className={styles.page}>
        <img src={sleeping} alt="" width={216} height={180} />
        <p className="medium15_333333">这个页面打了个盹，请稍后再试~</p>
        <PrimaryButton onTap={popPage}>返回</PrimaryButton>
      </main>
    )
  }
}
