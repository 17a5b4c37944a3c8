import { BaseViewModel } from '../core/BaseViewModel'
import { getLogger } from '../core/log'
import { appRouter } from '../core/router'
import { showPrivacyDialog } from '../features/account/PrivacyConsentPrompt'
import { appLifecycleTracker } from '../host/AppLifecycleTracker'
import { exitApp } from '../host/exitApp'
import { isPrivacyAgreed, privacyInitCoordinator } from '../host/PrivacyInitCoordinator'
import { startup } from './startup'

const startPictureTime = 2000

/** The first page of every start: asks for consent when there is none, then opens the home page once. */
export class RootViewModel extends BaseViewModel {
  private homeOpened = false
  private wasPaused = false
  private running: Promise<void> | null = null

  override initViewModel(): void {
    this.keep(appLifecycleTracker().state.subscribe(() => this.onLifecycleChange()))
    if (!isPrivacyAgreed()) {
      void this.runRootStartFlow()
      return
    }
    const timer = setTimeout(() => this.openHomeOnce(), startPictureTime)
    this.keep(() => clearTimeout(timer))
  }

  /** Whoever comes while it runs waits for it: there is one question and one start. */
  runRootStartFlow(): Promise<void> {
    this.running ??= this.askAndStart().finally(() => {
      this.running = null
    })
    return this.running
  }

  private async askAndStart(): Promise<void> {
    if (!isPrivacyAgreed()) {
      if (!(await showPrivacyDialog())) return exitApp()
      if (!(await privacyInitCoordinator().agreePrivacy())) {
        getLogger('AppLog').info('set privacy agree failed')
        return exitApp()
      }
    }
    this.openHomeOnce()
  }

  private openHomeOnce(): void {
    if (this.homeOpened) return
    this.homeOpened = true
    startup.done = true
    void appRouter().go('/home')
  }

  private onLifecycleChange(): void {
    if (appLifecycleTracker().state.value === 'paused') this.wasPaused = true
    else if (this.wasPaused && !this.homeOpened) {
      this.wasPaused = false
      void this.runRootStartFlow()
    }
  }
}
