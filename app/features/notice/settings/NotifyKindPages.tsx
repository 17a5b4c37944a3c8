import type { NotifyKind } from '../../../../shared/records/notifySettings'
import { ShadowCard } from '../../../ui/buttons'
import { classes } from '../../../ui/classes'
import { useObservable } from '../../../ui/useObservable'
import { NotifyKindRow } from './NotifyKindRow'
import styles from './NotifySettingsPage.module.css'
import { NotifySettingsScaffold } from './NotifySettingsScaffold'
import type { NotifySetVM } from './NotifySetVM'

export function VaultNotifyPage({ viewModel }: { viewModel: NotifySetVM }) {
  return (
    <NotifyKindPage title="攒钱通知" viewModel={viewModel} kinds={['self_vault_store', 'ta_vault_store']} />
  )
}

export function ActivityNotifyPage({ viewModel }: { viewModel: NotifySetVM }) {
  return <NotifyKindPage title="活动通知" viewModel={viewModel} kinds={['check_in_challenge']} />
}

interface Props {
  title: string
  viewModel: NotifySetVM
  kinds: NotifyKind[]
}

function NotifyKindPage({ title, viewModel, kinds }: Props) {
  useObservable(viewModel.settings)
  return (
    <NotifySettingsScaffold title={title} viewModel={viewModel}>
      {kinds.map((kind) => (
        <ShadowCard key={kind} className={classes(styles.card, styles.single)}>
          <NotifyKindRow viewModel={viewModel} kind={kind} />
        </ShadowCard>
      ))}
    </NotifySettingsScaffold>
  )
}
