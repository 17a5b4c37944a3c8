import { launchSourceService } from '../../core/launchSource'
import { manifestValue } from '../../core/manifest'
import { single } from '../../core/single'
import { adSdk } from '../../host/adSdk'
import { guarded } from '../../host/PrivacyInitCoordinator'
import { adLog } from './AdEventHub'
import { loadInterstitialAdConfig, loadSplashAdConfig } from './adConfigs'
import type { SplashAdViewModel } from './SplashAdViewModel'

type AdServices = typeof import('./initAdServices')

const started = single(() => ({ services: null as AdServices | null }))

/** The start of the ad layer. The ad company takes its time; nobody waits for it. */
export async function startAds(): Promise<void> {
  void guarded('ad company', async () => {
    const answer = await adSdk.start(manifestValue('ad/appId'), manifestValue('ad/appKey'))
    adLog.info(`initAnyThinkSDK ${answer}`)
  })
  if (showByThemselves()) await setUp()
  // They may be switched on while the app runs.
  else void launchSourceService().homeRests.then(() => guarded('ads', setUp))
}

async function setUp(): Promise<void> {
  const services = await import('./initAdServices')
  services.initAdServices()
  started().services = services
}

function showByThemselves(): boolean {
  const { newUserAdShowGapSeconds, hotLaunchAdShowGapSeconds } = loadSplashAdConfig()
  const hasSplashAds = newUserAdShowGapSeconds !== 0 && hotLaunchAdShowGapSeconds !== 0
  return hasSplashAds || loadInterstitialAdConfig().dayLimitCount > 0
}

/** What this start waits for, if anything. */
export const splashAdOfStart = (goHome: () => void): SplashAdViewModel | null =>
  started().services?.splashAdOfStart(goHome) ?? null
