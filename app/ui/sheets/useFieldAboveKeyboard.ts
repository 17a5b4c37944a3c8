import { type MouseEvent, useEffect, useRef } from 'react'
import { onScreenKeyboard } from '../../host/onScreenKeyboard'
import { pointsOf } from '../screen'
import { useObservable } from '../useObservable'

/** For a sheet that stands above the phone's keyboard with the field that is typed into. */
export function useFieldAboveKeyboard<Field extends HTMLElement>(onKeyboardHidden: () => void) {
  const field = useRef<Field>(null)
  const { height, covers } = useObservable(onScreenKeyboard())
  const isKeyboardOpen = height > 0
  const wasOpen = useRef(false)
  useEffect(() => field.current?.focus(), [])
  useEffect(() => {
    if (wasOpen.current && !isKeyboardOpen) onKeyboardHidden()
    wasOpen.current = isKeyboardOpen
  }, [isKeyboardOpen, onKeyboardHidden])
  const sheet = {
    style: { marginBottom: pointsOf(covers) },
    // Only the field takes the focus: a tap beside it must not hide the keyboard.
    onMouseDown: (event: MouseEvent) => event.target !== field.current && event.preventDefault(),
  }
  return { field, sheet, isKeyboardOpen }
}
