import { useEffect, useRef } from 'react'
import { onScreenKeyboard } from '../../host/onScreenKeyboard'
import { pointsOf } from '../screen'
import { useObservable } from '../useObservable'

/** For what stands above the phone's keyboard: how far to rise, and when the keyboard goes. */
export function useOnScreenKeyboard(onHidden: () => void): { isOpen: boolean; covered: number } {
  const { height, covers } = useObservable(onScreenKeyboard())
  const isOpen = height > 0
  const wasOpen = useRef(false)
  useEffect(() => {
    if (wasOpen.current && !isOpen) onHidden()
    wasOpen.current = isOpen
  }, [isOpen, onHidden])
  return { isOpen, covered: pointsOf(covers) }
}
