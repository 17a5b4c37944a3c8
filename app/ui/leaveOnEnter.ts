import type { KeyboardEvent } from 'react'

/** For a field whose keyboard has a done key. While Chinese is being typed that key belongs to the input method. */
export function leaveOnEnter(event: KeyboardEvent<HTMLInputElement | HTMLTextAreaElement>): void {
  if (event.key !== 'Enter' || event.nativeEvent.isComposing) return
  // A field of several lines would begin another one.
  event.preventDefault()
  event.currentTarget.blur()
}
