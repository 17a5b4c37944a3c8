import { useSyncExternalStore } from 'react'
import type { Source } from '../core/Observable'

/** The one way in which a component reads what a view model or a service holds. */
export function useObservable<Snapshot>(source: Source<Snapshot>): Snapshot {
  return useSyncExternalStore(source.subscribe, source.getSnapshot)
}
