import type { ReactNode } from 'react'
import { ValueNotifier } from '../../core/Observable'
import { single } from '../../core/single'

/** What the phone shows over the app: its settings, another app. The app is in the background meanwhile. */
export const hostPage = single(() => new ValueNotifier<ReactNode>(null))

export function openHostPage(page: ReactNode): void {
  hostPage().value = page
}

/** False when the app itself is shown. */
export function closeHostPage(): boolean {
  const wasOpen = hostPage().value !== null
  hostPage().value = null
  return wasOpen
}
