import { StrictMode } from 'react'
import { createRoot } from 'react-dom/client'
import { appLocaleManager, simplifiedChinese } from '../core/AppLocaleManager'
import { setBuildSettings } from '../core/manifest'
import { AppRouter, appRouteObserver, setAppRouter } from '../core/router'
import { getStoreValue, setStoreValue } from '../core/StoreBox'
import { deviceStore } from '../core/stores'
import { liveMessages } from '../features/chat/liveMessages'
import { activeAppLifeAnalysis } from '../host/appLife/activeAppLifeAnalysis'
import { host } from '../host/bridge'
import { startBrowserHost } from '../host/browser/browserHost'
import { closeHostPage } from '../host/browser/hostPage'
import { hasExited } from '../host/exitApp'
import { handleGlobalError } from '../host/globalErrors'
import { installApp } from '../host/installed/installApp'
import { privacyInitCoordinator } from '../host/PrivacyInitCoordinator'
import { serverSettings, waitForServerSettings } from '../net/serverSettings'
import { overlayService } from '../ui/overlay'
import { fitPhone } from '../ui/screen'
import { showToast } from '../ui/toast'
import { AppShell } from './AppShell'
import { followBrowserHistory } from './browserHistory'
import { onPrivacyGranted } from './onPrivacyGranted'
import { runPackageInitialisers } from './packageInitialisers'
import { loadPage, preloadPages } from './pageLoaders'
import { pageMoves } from './pageMoves'
import { followPanelCommands } from './panelCommands'
import { appRouteRedirect } from './redirect'

/** The start of the app, from the page's first script to the start picture. */
export async function main(): Promise<void> {
  const phone = document.getElementById('phone')
  if (!phone) throw new Error('the page has no phone')
  fitPhone(phone)
  const panel = startBrowserHost()
  runPackageInitialisers()

  const router = buildAppRouter()
  const systemBack = () => closeHostPage() || overlayService().systemBack() || router.systemBack()
  const browser = followBrowserHistory(systemBack)
  router.observers.push(browser, appRouteObserver, pageMoves)
  followPanelCommands(panel, systemBack)

  hasExited.subscribe(() => {
    liveMessages().close()
    router.close()
  })

  showApp(phone)
  await waitForServerSettings()
  setBuildSettings({ origin: location.origin, ...serverSettings() })
  appLocaleManager().applyAppLanguage(simplifiedChinese)
  await initCore()
  countAppLaunch()
  void host.invoke('device', 'systemBars', 'transparent, dark icons')
  void host.invoke('device', 'orientations', ['portrait up', 'portrait down'])

  await browser.start()
  await router.go('/')
  preloadPages()
  await installApp()
}

function buildAppRouter(): AppRouter {
  const router = new AppRouter({
    loadPage,
    redirect: appRouteRedirect,
    onLoadFailed(error) {
      handleGlobalError(error)
      showToast('页面加载失败，请检查网络后重试~', { replace: true })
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
  void host.invoke('device', 'systemBars', 'edge to edge, transparent')
  privacyInitCoordinator().postConsentCallback = () => activeAppLifeAnalysis().start(onPrivacyGranted)
  await privacyInitCoordinator().runPrivacyGatedInitIfAgreed()
}

function countAppLaunch(): void {
  const key = 'app.launch.times'
  setStoreValue(getStoreValue(0, key, deviceStore()) + 1, key, deviceStore())
}
