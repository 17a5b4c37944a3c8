import { EventRecorder, trackEvent } from '../app/core/analytics'
import { setBuildSettings } from '../app/core/manifest'
import { StoreBox, setStoreValue } from '../app/core/StoreBox'
import { registerService } from '../app/core/serviceRegistry'
import { AnalyticsHostAdapter, appAnalysis } from '../app/host/analytics/AppAnalysis'
import { host } from '../app/host/bridge'

const events = 1000
const rules = 500

class NobodySignedIn extends AnalyticsHostAdapter {
  userId = () => ''
}

/** ms for 1,000 events against 500 rules: the app's own work, in Node, without a browser's storage and console. */
export async function measureEvents(): Promise<number> {
  const stored = new Map<string, string>()
  const localStorage = {
    getItem: (key: string) => stored.get(key) ?? null,
    setItem: (key: string, value: string) => stored.set(key, value),
  }
  Object.assign(globalThis, { localStorage })
  setBuildSettings({ origin: 'http://localhost', debug: false })
  registerService(EventRecorder, appAnalysis)
  registerService(AnalyticsHostAdapter, () => new NobodySignedIn())
  const list = Array.from({ length: rules }, (_, index) => ({
    poke_type: 'track',
    name: `event ${index}`,
    rule: index % 2 ? 'always' : 'once_per_day',
  }))
  setStoreValue(list, 'list', new StoreBox('mx_frequency_store'))

  const start = performance.now()
  await new Promise<void>((done) => {
    let told = 0
    host.provide('mx_base_analysis', {
      'analysis:distinctID_get': () => 'this phone',
      'analysis:track': () => {
        told += 1
        if (told === events) done()
      },
    })
    for (let index = 0; index < events; index += 1) trackEvent(`event ${(index * 2 + 1) % rules}`, { index })
  })
  return performance.now() - start
}
