import { type RefObject, useEffect, useRef } from 'react'
import { CalculatorBtnType } from './CalculatorBtnType'

const { save, confirm, del, dot } = CalculatorBtnType

/** Keys that aren't called after what stands on the keypad. */
const otherNames: Record<string, CalculatorBtnType[]> = {
  Enter: [save, confirm],
  Backspace: [del],
  ',': [dot],
}

/** ms. As with a touch, an impatient key was meant for what lay there before. */
const firstMoment = 300

/** What a keyboard types goes to the keypad that lies on top. */
export function useKeyboardKey(type: CalculatorBtnType): RefObject<HTMLButtonElement | null> {
  const button = useRef<HTMLButtonElement>(null)
  useEffect(() => {
    const shownAt = performance.now()
    const press = (event: KeyboardEvent) => {
      const { key, repeat, ctrlKey, metaKey, altKey, timeStamp } = event
      if (timeStamp - shownAt < firstMoment) return
      if (ctrlKey || metaKey || altKey || !(otherNames[key]?.includes(type) ?? key === type.text)) return
      const focused = document.activeElement
      if (focused?.matches('input, textarea') || button.current?.closest('[inert]')) return
      // Until something is typed, Enter presses the button that has the focus.
      if (key === 'Enter' && (repeat || focused?.matches('button'))) return
      event.preventDefault()
      if (focused?.matches('button') && focused instanceof HTMLElement) focused.blur()
      button.current?.click()
    }
    window.addEventListener('keydown', press)
    return () => window.removeEventListener('keydown', press)
  }, [type])
  return button
}
