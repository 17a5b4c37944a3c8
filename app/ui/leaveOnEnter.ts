import type { KeyboardEvent } from 'react'

/** For a field whose keyboard has a done key. While Chinese is being typed that key belongs to the input method. */
export function leaveOnEnter(event: KeyboardEvent<HTMLInputElement>): void {
  if (event.key === 'Enter' && !event.nativeEvent.isComposing) event.currentTarget.blur()
}
