import { useEffect } from 'react'
import { single } from '../core/single'
import { dismissToast } from './toast'

export const offlineText = '请检查网络连接~'

const shown = single(() => ({ count: 0 }))

/** For what says in its own place that it couldn't be loaded: no toast says it over it. */
export function useLoadFailure(hasFailed = true): void {
  useEffect(() => {
    if (!hasFailed) return
    dismissToast(offlineText)
    shown().count += 1
    return () => {
      shown().count -= 1
    }
  }, [hasFailed])
}

export const isLoadFailureShown = (): boolean => shown().count > 0
