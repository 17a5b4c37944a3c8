import { launchSourceService } from '../../core/launchSource'
import { hasExited } from '../../host/exitApp'
import { HomeMainVM } from './HomeMainVM'

let prepared: HomeMainVM | null = null

/** While the start picture shows: the home page then opens with its bills. */
export function prepareHome(): void {
  const home = new HomeMainVM()
  home.followBook()
  prepared = home
  // The start may lead elsewhere, or end.
  const drop = () => takePreparedHome()?.disposeViewModel()
  void launchSourceService().launchGate.then(drop)
  hasExited.subscribe(drop)
}

export function takePreparedHome(): HomeMainVM | null {
  const home = prepared
  prepared = null
  return home
}
