import { BaseViewModel } from '../core/BaseViewModel'
import { definePage, type RouteState } from '../core/router'
import building from '../ui/pictures/mascot-building.svg'
import { TitledPageScaffold } from '../ui/TitledPageScaffold'
import styles from './PlaceholderPage.module.css'

class PlaceholderVM extends BaseViewModel {
  constructor(readonly state: RouteState) {
    super()
  }
}

/** Stands at a location whose page is still being made, and shows what it was opened with. */
function PlaceholderPage({ viewModel }: { viewModel: PlaceholderVM }) {
  const { location, extra } = viewModel.state
  return (
    <TitledPageScaffold title="正在建造">
      <div className={styles.page}>
        <img src={building} alt="" width={216} height={180} />
        <p className="medium15_333333">小啾朵正在布置这个页面</p>
        <code className={styles.location}>{location}</code>
        {extra !== undefined && <pre className={styles.extra}>{JSON.stringify(extra, null, 2)}</pre>}
      </div>
    </TitledPageScaffold>
  )
}

export const placeholderPage = definePage({
  viewModel: (state) => new PlaceholderVM(state),
  view: PlaceholderPage,
})
