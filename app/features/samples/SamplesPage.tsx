import { Suspense } from 'react'
import { appRouter } from '../../core/router'
import next from '../../ui/icons/next.svg'
import { TapGuard } from '../../ui/TapGuard'
import { TitledPageScaffold } from '../../ui/TitledPageScaffold'
import styles from './SamplesPage.module.css'
import type { SamplesVM } from './SamplesVM'
import { sampleGroups } from './sampleGroups'

/** The shared pieces of the app, to look at and to try. */
export function SamplesPage({ viewModel }: { viewModel: SamplesVM }) {
  const { group } = viewModel
  if (!group) return <GroupList />
  return (
    <TitledPageScaffold title={group.title}>
      <Suspense>
        <group.view />
      </Suspense>
    </TitledPageScaffold>
  )
}

function GroupList() {
  return (
    <TitledPageScaffold title="组件样例">
      <ul className={styles.groups}>
        {Object.entries(sampleGroups).map(([key, { title, about }]) => (
          <li key={key}>
            <TapGuard className={styles.group} onTap={() => void appRouter().push(`/debug/ui?group=${key}`)}>
              <span>
                <span className="medium15_333333">{title}</span>
                <span className="regular13_999999">{about}</span>
              </span>
              <img src={next} alt="" width={16} height={16} />
            </TapGuard>
          </li>
        ))}
      </ul>
    </TitledPageScaffold>
  )
}
