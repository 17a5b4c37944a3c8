import { appRouter } from '../core/router'
import { shownAd } from '../host/browser/ads/adSdk'
import { overlayService } from './overlay'

/**
 * The second tap of an impatient finger is meant for what it saw before the first. A browser counts taps that belong
 * together, however late a busy phone comes to them: when a page, dialog or ad has come or gone in between, the second one
 * reaches nobody.
 */
export function dropSecondTaps(): void {
  let changes = 0
  let changesBefore = 0
  const count = () => {
    changes += 1
  }
  appRouter().subscribe(count)
  overlayService().subscribe(count)
  shownAd().subscribe(count)
  const check = (event: MouseEvent) => {
    if (event.detail < 2) {
      changesBefore = changes
    } else if (changes !== changesBefore) {
      event.stopPropagation()
      event.preventDefault()
    }
  }
  window.addEventListener('click', check, true)
}
