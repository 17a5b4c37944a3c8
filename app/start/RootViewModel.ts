import { BaseViewModel } from '../core/BaseViewModel'
import { launchSourceService } from '../core/launchSource'
import { getLogger } from '../core/log'
import { appRouter } from '../core/router'
import { showPrivacyDialog } from '../features/login/PrivacyConsentPrompt'
import { appLifecycleTracker } from '../host/AppLifecycleTracker'
import { exitApp } from '../host/exitApp'
import { isPrivacyAgreed, privacyInitCoordinator } from '../host/PrivacyInitCoordinator'
import { startup } from './startup'

const startPictureTime = 2000

const retryAfter = 2000
/** Of the whole start, however many start pages there are: one question, one home page. */
let running: Promise<void> | null = null

/** The first page of every start: asks for consent when there is none, then opens the home page once. */
export class RootViewModel extends BaseViewModel {
  private wasPaused = false

  override initViewModel(): void {
    this.keep(appLifecycleTracker().state.subscribe(() => this.onLifecycleChange()))
    if (!isPrivacyAgreed()) {
      void this.runRootStartFlow()
      return
    }
    const timer = setTimeout(() => void this.openHomeOnce(), startPictureTime)
    this.keep(() => clearTimeout(timer))
  }

  /** Whoever comes while it runs waits for it: there is one question and one start. */
  runRootStartFlow(): Promise<void> {
    running ??= this.askAndStart().finally(() => {
      running = null
    })
    return running
  }

  private async askAndStart(): Promise<void> {
    if (!isPrivacyAgreed()) {
      if (!(await showPrivacyDialog())) return exitApp()
      if (!(await privacyInitCoordinator().agreePrivacy())) {
        getLogger('AppLog').info('set privacy agree failed')
        return exitApp()
      }
    }
    await this.openHomeOnce()
  }

  /** Its code may not come at once: the start picture stays until it does. */
  private async openHomeOnce(): Promise<void> {
    if (startup.done) return
    startup.done = true
    while (!this.disposed && !(await appRouter().go('/home'))) {
      await new Promise((done) => setTimeout(done, retryAfter))
    }
    launchSourceService().homeIsOpen()
  }

  private onLifecycleChange(): void {
    if (appLifecycleTracker().state.value === 'paused') this.wasPaused = true
    else if (this.wasPaused && !startup.done) {
      this.wasPaused = false
      void this.runRootStartFlow()
    }
  }
}
