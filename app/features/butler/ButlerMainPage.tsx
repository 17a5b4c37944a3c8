import { ButlerPhase, butlerPhaseOf } from '../../../shared/records/butler'
import { LoadStatePageScaffold } from '../../ui/LoadStatePageScaffold'
import { useObservable } from '../../ui/useObservable'
import type { ButlerTabViewModel } from './ButlerTabViewModel'
import { ButlerAdoptPage } from './egg/ButlerAdoptPage'
import { ButlerEgg } from './egg/ButlerEggPage'

/** The butler of two people, in whatever phase it is. */
export function ButlerMainPage({ viewModel }: { viewModel: ButlerTabViewModel }) {
  const butler = useObservable(viewModel.butler)
  const hasFailed = useObservable(viewModel.hasFailed)
  if (!butler)
    return (
      <LoadStatePageScaffold
        title="小管家"
        loadState={hasFailed ? 'error' : 'loading'}
        onRetry={() => viewModel.reloadAdoptedButler()}
      >
        {null}
      </LoadStatePageScaffold>
    )
  const phase = butlerPhaseOf(butler.phase)
  if (phase === ButlerPhase.unclaimed) return <ButlerAdoptPage />
  return <ButlerEgg />
}
