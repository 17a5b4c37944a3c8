import { LayoutStyle } from '../../ui/LayoutStyle'
import { LoadStatePageScaffold } from '../../ui/LoadStatePageScaffold'
import { useObservable } from '../../ui/useObservable'
import styles from './ButlerMainPage.module.css'
import type { ButlerV2ViewModel } from './ButlerV2ViewModel'
import { ButlerChatPage } from './conversation/ButlerChatPage'
import { ImViewModel } from './conversation/ImViewModel'
import { ButlerAdoptPage } from './egg/ButlerAdoptPage'
import { ButlerEggPage } from './egg/ButlerEggPage'

/** The butler of two people, in whatever phase it is. */
export function ButlerMainPage({ viewModel }: { viewModel: ButlerV2ViewModel }) {
  const keepArea = (area: HTMLElement | null) => {
    viewModel.captureArea = area
  }
  return (
    <div ref={keepArea} className={styles.area}>
      <Phase viewModel={viewModel} />
    </div>
  )
}

function Phase({ viewModel }: { viewModel: ButlerV2ViewModel }) {
  const butler = useObservable(viewModel.butler)
  const hasFailed = useObservable(viewModel.hasFailed)
  const stage = useObservable(viewModel.stage)
  if (!butler)
    return (
      <LoadStatePageScaffold
        title="小管家"
        layout={LayoutStyle.fromTop}
        loadState={hasFailed ? 'error' : 'loading'}
        onRetry={() => viewModel.reloadAdoptedButler()}
      >
        {null}
      </LoadStatePageScaffold>
    )
  if (!stage) return <ButlerAdoptPage />
  if (stage instanceof ImViewModel) return <ButlerChatPage viewModel={stage} />
  return <ButlerEggPage viewModel={stage} />
}
