import { single } from '../core/single'
import { exitApp } from '../host/exitApp'
import { showToast } from './toast'

/** ms within which the back key has to come twice */
const secondBack = 800

/** Of the whole app: a page that is opened anew doesn't begin to count anew. */
const lastBack = single(() => ({ at: Number.NEGATIVE_INFINITY }))

const tellHowToExit = () => showToast('再按一次退出应用', { replace: true })

/** For a page without a way back: the back key leaves the app, and only when it is meant. */
export function exitOnSecondBack(onFirst: () => void = tellHowToExit): void {
  const now = performance.now()
  if (now - lastBack().at <= secondBack) {
    exitApp()
  } else {
    lastBack().at = now
    onFirst()
  }
}
