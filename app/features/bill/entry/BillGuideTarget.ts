import { ValueNotifier } from '../../../core/Observable'
import type { Place } from '../../../ui/screen'

/** The editor's panel while something speaks of it. What was dismissed doesn't come back. */
export class BillGuideTarget extends ValueNotifier<Place | null> {
  /** Nothing has been pointed out here yet. */
  isArmed = true

  constructor() {
    super(null)
  }

  readonly acceptTargetRect = (rect: Place): void => {
    if (!this.isArmed) return
    this.isArmed = false
    this.value = rect
  }

  dismissBillGuide(): void {
    this.value = null
  }
}
