import type { ReactNode } from 'react'
import { ValueNotifier } from '../../core/Observable'
import { single } from '../../core/single'

/** What the phone shows over the app: its settings, another app. The app is in the background meanwhile. */
export const hostPage = single(() => new ValueNotifier<ReactNode>(null))

/** Until the person has gone on from this page. */
export function openHostPage(page: ReactNode): Promise<void> {
  hostPage().value = page
  return new Promise((left) => {
    const end = hostPage().subscribe(() => {
      end()
      left()
    })
  })
}

/** False when the app itself is shown. */
export function closeHostPage(): boolean {
  const wasOpen = hostPage().value !== null
  hostPage().value = null
  return wasOpen
}
