import { Component, type ReactNode } from 'react'
import { handleGlobalError } from '../host/globalErrors'

interface Props {
  children: ReactNode
  onError?(): void
  /** Stands in for what can't be drawn; `retry` draws it again. */
  instead?(retry: () => void): ReactNode
}

/** What can't be drawn doesn't take the rest of the screen with it. */
export class ErrorBoundary extends Component<Props, { hasFailed: boolean }> {
  override state = { hasFailed: false }

  static getDerivedStateFromError() {
    return { hasFailed: true }
  }

  override componentDidCatch(error: Error) {
    handleGlobalError(error)
    this.props.onError?.()
  }

  override render() {
    if (!this.state.hasFailed) return this.props.children
    return this.props.instead?.(() => this.setState({ hasFailed: false })) ?? null
  }
}
