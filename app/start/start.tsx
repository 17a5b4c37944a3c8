import { StrictMode } from 'react'
import { createRoot } from 'react-dom/client'
import { appLocaleManager, simplifiedChinese } from '../core/AppLocaleManager'
import { setBuildSettings } from '../core/manifest'
import { AppRouter, appRouteObserver, setAppRouter } from '../core/router'
import { getStoreValue, setStoreValue } from '../core/StoreBox'
import { deviceStore } from '../core/stores'
import { tellMessageQueue } from '../features/chat/messageQueue'
import { recheckNotifyAfterSettings } from '../features/notice/notifySwitch'
import { registerWidgetChannel } from '../features/widget/registerWidgetChannel'
import { appLifecycleTracker } from '../host/AppLifecycleTracker'
import { appLifeAnalysisFor } from '../host/appLife/appLifeAnalysisFor'
import { host } from '../host/bridge'
import { isAdShown } from '../host/browser/ads/adSdk'
import { startBrowserHost } from '../host/browser/browserHost'
import { closeHostPage } from '../host/browser/hostPage'
import { hasExited } from '../host/exitApp'
import { handleGlobalError } from '../host/globalErrors'
import { privacyInitCoordinator } from '../host/PrivacyInitCoordinator'
import { followServerSettings } from '../net/serverSettings'
import { overlayService } from '../ui/overlay'
import { fitPhone } from '../ui/screen'
import { tellScrollEnd } from '../ui/scrollEnd'
import { dropSecondTaps } from '../ui/secondTaps'
import { showToast } from '../ui/toast'
import { AppShell } from './AppShell'
import { followBrowserHistory } from './browserHistory'
import { followLostFiles } from './lostFiles'
import { onPrivacyGranted } from './onPrivacyGranted'
import { followOtherWindows } from './otherWindows'
import { runPackageInitialisers } from './packageInitialisers'
import { loadPage, preloadPages, prepareHomePage } from './pageLoaders'
import { pageMoves } from './pageMoves'
import { appRouteRedirect } from './redirect'

/** The start of the app, from the page's first script to the start picture. */
export async function main(): Promise<void> {
  const phone = document.getElementById('phone')
  if (!phone) throw new Error('the page has no phone')
  fitPhone(phone)
  tellScrollEnd()
  const panel = startBrowserHost()
  runPackageInitialisers()

  const router = buildAppRouter()
  dropSecondTaps()
  const systemBack = () =>
    isAdShown() || closeHostPage() || overlayService().systemBack() || router.systemBack()
  const browser = followBrowserHistory(systemBack)
  // What lies above the pages closes by Escape too.
  window.addEventListener('keydown', ({ key, isComposing }) => {
    if (key === 'Escape' && !isComposing) overlayService().systemBack()
  })
  router.observers.push(browser, appRouteObserver, pageMoves)
  let lastCommand = Promise.resolve()
  panel.onCommand((command) => {
    const run = async () => {
      const { runPanelCommand } = await import('./panelCommands')
      runPanelCommand(command, systemBack)
    }
    // The code of a later one may come sooner.
    lastCommand = lastCommand.then(run).catch(handleGlobalError)
  })

  followLostFiles()
  followOtherWindows()
  hasExited.subscribe(() => {
    tellMessageQueue((queue) => queue.logoutMq())
    router.close()
  })

  showApp(phone)
  void preloadPages()
  await followServerSettings((settings) => setBuildSettings({ origin: location.origin, ...settings }))
  appLocaleManager().applyAppLanguage(simplifiedChinese)
  appLifecycleTracker().addLifecycleListener(recheckNotifyAfterSettings, false)
  await initCore()
  registerWidgetChannel()
  countAppLaunch()
  void host.invoke('device', 'systemBars', 'transparent, dark icons')
  void host.invoke('device', 'orientations', ['portrait up', 'portrait down'])

  await browser.start()
  await router.go('/')
  prepareHomePage().catch(() => {})
}

function buildAppRouter(): AppRouter {
  const router = new AppRouter({
    loadPage,
    redirect: appRouteRedirect,
    onLoadFailed(error) {
      handleGlobalError(error)
      showToast('页面加载失败，请检查网络后重试~', { replace: true })
    },
    async confirmLeaving() {
      const { confirmLeaving } = await import('../ui/dialogs/confirmLeaving')
      return confirmLeaving()
    },
  })
  setAppRouter(router)
  return router
}

function showApp(phone: HTMLElement): void {
  createRoot(phone).render(
    <StrictMode>
      <AppShell />
    </StrictMode>,
  )
}

/** The core step: what needed the consent of an earlier start runs before the first page shows. */
async function initCore(): Promise<void> {
  console.debug('[Base]initCore Start.')
  // A phone that refuses keeps its bars.
  host.invoke('device', 'systemBars', 'edge to edge, transparent').catch(() => {})
  privacyInitCoordinator().postConsentCallback = () => appLifeAnalysisFor().start(onPrivacyGranted)
  await privacyInitCoordinator().runPrivacyGatedInitIfAgreed()
  console.debug('[Base]initCore Done.')
}

function countAppLaunch(): void {
  const key = 'app.launch.times'
  setStoreValue(getStoreValue(0, key, deviceStore()) + 1, key, deviceStore())
}
