import { ButlerPhase, butlerPhaseOf } from '../../../shared/records/butler'
import { appRouter } from '../../core/router'
import { whileLoading } from '../../ui/loading'
import { butlerService } from './ButlerService'

const hasButler = () => {
  const butler = butlerService().currentButlerInfo
  return butler !== null && butlerPhaseOf(butler.phase) !== ButlerPhase.unclaimed
}

/** Leads to the butler. Two people who have none get an egg on the way. */
export async function openButlerEntry(showScreenshot = false): Promise<void> {
  const isThere =
    hasButler() ||
    (await whileLoading(async () => {
      await butlerService().fetchButlerState()
      return hasButler() || (await butlerService().claimButler()) !== null
    }))
  if (isThere) await appRouter().push('/butler/butler_v2', { isShowScreenshot: showScreenshot })
}
