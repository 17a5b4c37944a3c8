import { ValueNotifier } from '../../../core/Observable'
import type { Place } from '../../../ui/screen'

/** The editor's panel while something speaks of it. What was dismissed doesn't come back. */
export class BillGuideTarget extends ValueNotifier<Place | null> {
  private armed = true

  constructor() {
    super(null)
  }

  readonly acceptTargetRect = (rect: Place): void => {
    if (!this.armed) return
    this.armed = false
    this.value = rect
  }

  dismissBillGuide(): void {
    this.value = null
  }
}
