import { PanelSetting } from '../PanelSetting'

/** Off, the app is a page like any other: it needs the server for each start. */
export const isInstalled = new PanelSetting('installed', true)

/** Only the built app: from its sources it must always be the newest. */
export async function installApp(): Promise<void> {
  const { serviceWorker } = navigator
  if (import.meta.env.PROD && isInstalled.value) await serviceWorker.register('/service-worker.js')
  else for (const one of await serviceWorker.getRegistrations()) await one.unregister()
}
