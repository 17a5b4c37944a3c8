import { readJsonString } from '../../../../shared/json'
import { ValueNotifier } from '../../../core/Observable'
import { getStoreValue, setStoreValue } from '../../../core/StoreBox'
import { commonStore } from '../../../core/stores'
import { apiGet } from '../../../net/apiRequest'
import type { Rect } from '../../../ui/screen'
import { userStore } from '../../account/UserStore'

/** The editor's panel while something speaks of it. What was dismissed doesn't come back. */
export class BillGuideTarget extends ValueNotifier<Rect | null> {
  /** Nothing has been pointed out here yet. */
  isArmed = true

  readonly acceptTargetRect = (rect: Rect): void => {
    if (!this.isArmed) return
    this.isArmed = false
    this.value = rect
  }

  dismissBillGuide(): void {
    this.value = null
  }
}

/** What is said about the editor's panel: what a beginner has to know, then a friendly word. */
export class BillGuides {
  /** Somebody's first task began here: the panel is pointed out, once and for all. */
  readonly showFirstTaskGuide = new ValueNotifier(false)
  readonly firstTaskTarget = new BillGuideTarget(null)
  /** Once a day; empty until it has come. */
  readonly feedbackText = new ValueNotifier('')
  readonly feedbackTarget = new BillGuideTarget(null)

  begin(isFirstTask: boolean): void {
    this.feedbackTarget.subscribe(() => {
      if (this.feedbackTarget.value) userStore().billBubbleShows.countUp()
    })
    if (isFirstTask && !getStoreValue(false, 'is_showed_bill_guide', commonStore())) {
      setStoreValue(true, 'is_showed_bill_guide', commonStore())
      this.showFirstTaskGuide.value = true
    }
    void this.loadFlowFeedback()
  }

  /** A friendly word that has waited for it takes its place. */
  dismissFirstTaskGuide(): void {
    const panel = this.firstTaskTarget.value
    this.firstTaskTarget.dismissBillGuide()
    this.showFirstTaskGuide.value = false
    if (panel && this.feedbackText.value) this.feedbackTarget.acceptTargetRect(panel)
  }

  private async loadFlowFeedback(): Promise<void> {
    if (userStore().billBubbleShows.today > 0) return
    const reply = (await apiGet('/api/flows/feedback')).dataOnSuccess
    if (reply) this.feedbackText.value = readJsonString(reply, 'content')
  }
}
