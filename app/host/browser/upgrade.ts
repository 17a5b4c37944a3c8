import { pause } from '../../core/pause'
import { type ChannelMethods, host } from '../bridge'
import { exitApp, hasExited } from '../exitApp'
import { PanelSetting } from '../PanelSetting'
import { deviceFacts } from './deviceInfo'
import { onLifecycleChange } from './lifecycle'

/** How the download of a new version ends. */
export const downloadEnds = [
  'is installed',
  'is cancelled half way',
  'fails half way',
  'never begins',
] as const
export const downloadEnd = new PanelSetting<(typeof downloadEnds)[number]>('downloadEnd', 'is installed')
export const downloadProblem = new PanelSetting<string>('downloadProblem', '')

const size = 24_000_000
const steps = 20
/** ms */
const stepTime = 150

export const upgradeChannel: ChannelMethods = {
  'upgrade:download'({ version }: { version: string }) {
    if (downloadEnd.value === 'never begins') return false
    void download(version)
    return true
  },
  'upgrade:start': () => location.reload(),
}

/** Takes a moment, as on a phone. The old version runs on until somebody leaves it; the next start is the new one. */
async function download(version: string): Promise<void> {
  const tell = (event: object) => host.call('mx_upgrade/events', 'event', event)
  for (let step = 0; step < steps; step += 1) {
    if (step === steps / 2 && downloadEnd.value === 'is cancelled half way') return void tell({ s: -1 })
    if (step === steps / 2 && downloadEnd.value === 'fails half way')
      return void tell({ s: -2, m: downloadProblem.value || undefined })
    void tell({ s: 1, c: (size * step) / steps, t: size })
    await pause(stepTime)
  }
  const { appv } = deviceFacts
  if (appv) appv.value = version
  onLifecycleChange(() => {
    if (!hasExited.value) exitApp()
  })
  void tell({ s: 2 })
}
