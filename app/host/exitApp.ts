import { ValueNotifier } from '../core/Observable'
import { appLifeAnalysisFor } from './appLife/appLifeAnalysisFor'
import { isPrivacyAgreed } from './PrivacyInitCoordinator'

/** The app was left. What runs on its own stops with it; the next start is a reload. */
export const hasExited = new ValueNotifier(false)

/** Leaves the app, as a phone does: nothing of it goes on. */
export function exitApp(): void {
  if (isPrivacyAgreed()) void appLifeAnalysisFor().reportAppEnd('退出')
  hasExited.value = true
}
