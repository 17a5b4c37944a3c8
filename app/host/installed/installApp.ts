import { getLogger } from '../../core/log'
import { single } from '../../core/single'
import { PanelSetting } from '../PanelSetting'

/** Off, the app is a page like any other: it needs the server for each start. */
export const isInstalled = new PanelSetting('installed', true)

/** ms. All files at once have kept the line busy: first comes what the person does now. */
const pauseBehindFiles = 3000

/** Once for the run. Ends when the phone has the app's files, or can't have them: what comes then finds the line free. */
export const installApp = single(() =>
  install().catch((error) => {
    getLogger('AppLog').info(`the app can't be installed: ${error}`)
  }),
)

/** Only the built app: from its sources it must always be the newest. */
async function install(): Promise<ServiceWorker | null | undefined> {
  const { serviceWorker } = navigator
  // Some browsers have none in a private window.
  if (!serviceWorker) return
  if (import.meta.env.PROD && isInstalled.value) {
    const isFirstTime = !serviceWorker.controller
    await serviceWorker.register('/service-worker.js')
    const { active } = await serviceWorker.ready
    if (isFirstTime) await new Promise((rested) => setTimeout(rested, pauseBehindFiles))
    return active
  }
  for (const one of await serviceWorker.getRegistrations()) await one.unregister()
}

/** So that they show without a network, too. Only an installed app keeps them, and only those of its own server. */
export async function keepPictures(addresses: string[]): Promise<void> {
  const installed = await installApp()
  installed?.postMessage(addresses)
}
