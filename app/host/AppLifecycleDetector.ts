import { getLogger } from '../core/log'
import { ValueNotifier } from '../core/Observable'
import { single } from '../core/single'
import { host } from './bridge'

/** The phone's own signal that the app was left or is used again: it measures the time of use and what Alipay takes. */
export class AppLifecycleDetector {
  /** None until the first signal. */
  private readonly isInBackground = new ValueNotifier<boolean | null>(null)

  constructor() {
    host.handle('fplugin.base/channel', (method, argument) => {
      // Each window runs the app itself: there is no second engine that would have to say false.
      getLogger('MXAppLifeAnalysis').info('收到原生发送过来的生命周期回调, _isAppMain:true')
      if (method === 'lifecycle_detector' && typeof argument === 'boolean')
        this.isInBackground.value = argument
    })
  }

  /** Told at once when there was a signal already, then of each change. */
  listen(listener: (isInBackground: boolean) => void): () => void {
    const tell = () => {
      const { value } = this.isInBackground
      if (value !== null) listener(value)
    }
    tell()
    return this.isInBackground.subscribe(tell)
  }
}

export const appLifecycleDetector = single(() => new AppLifecycleDetector())
