import { BaseViewModel } from '../core/BaseViewModel'
import { launchSourceService } from '../core/launchSource'
import { getLogger } from '../core/log'
import { pause } from '../core/pause'
import { appRouter } from '../core/router'
import type { SplashAdViewModel } from '../features/ad/SplashAdViewModel'
import { splashAdOfStart } from '../features/ad/startAds'
import { appLifecycleTracker } from '../host/AppLifecycleTracker'
import { exitApp } from '../host/exitApp'
import { handleGlobalError } from '../host/globalErrors'
import { isPrivacyAgreed, privacyInitCoordinator } from '../host/PrivacyInitCoordinator'
import { startup } from './startup'

const startPictureTime = 2000
/** It stands in the page before any script runs. */
const startPictureShown = () => performance.getEntriesByName('first-paint')[0]?.startTime ?? performance.now()

const retryAfter = 2000
/** Of the whole start, however many start pages there are: one question, one home page. */
let running: Promise<void> | null = null

/** Code may not come at once: the start picture stays until it does. */
async function patiently<Result>(load: () => Promise<Result>, noteFailure = (_error: unknown) => {}) {
  for (;;) {
    const result = await load().catch(noteFailure)
    if (result) return result
    await pause(retryAfter)
  }
}

/** The first page of every start: asks for consent when there is none, then opens the home page once. */
export class RootViewModel extends BaseViewModel {
  private wasPaused = false
  /** Opens the home page when it is over. */
  private splashAd: SplashAdViewModel | null = null

  override initViewModel(): void {
    this.keep(appLifecycleTracker().state.subscribe(() => this.onLifecycleChange()))
    if (!isPrivacyAgreed()) {
      void this.runRootStartFlow()
      return
    }
    if (this.waitsForSplashAd()) return
    const end = startPictureShown() + startPictureTime
    const timer = setTimeout(() => void this.openHomeOnce(), end - performance.now())
    this.keep(() => clearTimeout(timer))
  }

  /** The start goes on: nothing lies behind it. */
  override onSystemBack(): boolean {
    return true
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
      const { showPrivacyDialog } = await patiently(() => import('../features/login/PrivacyConsentPrompt'))
      if (!(await showPrivacyDialog())) return exitApp()
      if (!(await privacyInitCoordinator().agreePrivacy())) {
        getLogger('AppLog').info('set privacy agree failed')
        return exitApp()
      }
    }
    if (!this.waitsForSplashAd()) await this.openHomeOnce()
  }

  private waitsForSplashAd(): boolean {
    if (this.splashAd) return true
    const splashAd = splashAdOfStart(() => void this.openHomeOnce())
    if (!splashAd) return false
    this.keep(() => splashAd.disposeViewModel())
    splashAd.initViewModel()
    this.splashAd = splashAd
    return true
  }

  private async openHomeOnce(): Promise<void> {
    if (startup.done) return
    startup.done = true
    let isTold = false
    // A file that didn't come is told by the router.
    const tellOnce = (error: unknown) => {
      if (!isTold) handleGlobalError(error)
      isTold = true
    }
    await patiently(async () => this.disposed || appRouter().go('/home'), tellOnce)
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
