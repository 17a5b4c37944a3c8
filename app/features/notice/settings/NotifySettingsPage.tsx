import type { ReactNode } from 'react'
import type { RoutePath } from '../../../../shared/routes'
import { appRouter } from '../../../core/router'
import { ShadowCard } from '../../../ui/buttons'
import { classes } from '../../../ui/classes'
import { ThinDivider } from '../../../ui/marks'
import { SettingsRow } from '../../../ui/rows'
import { TapGuard } from '../../../ui/TapGuard'
import { ToggleSwitch } from '../../../ui/ToggleSwitch'
import { useObservable } from '../../../ui/useObservable'
import { NotifyKindRow } from './NotifyKindRow'
import styles from './NotifySettingsPage.module.css'
import { NotifySettingsScaffold } from './NotifySettingsScaffold'
import type { NotifySetVM } from './NotifySetVM'

export function NotifySettingsPage({ viewModel }: { viewModel: NotifySetVM }) {
  const { enable } = useObservable(viewModel.settings)
  return (
    <NotifySettingsScaffold title="通知设置" viewModel={viewModel}>
      {!enable && <PermissionCard viewModel={viewModel} />}
      <Group title="记账通知">
        <PageRow title="每天记账提醒" path="/mine/notify_set/keep" />
        <ThinDivider inset={16} />
        <NotifyKindRow viewModel={viewModel} kind="every_time" />
      </Group>
      <Group title="小金库通知">
        <PageRow title="攒钱通知" path="/mine/notify_set/vault" />
        <ThinDivider inset={16} />
        <NotifyKindRow viewModel={viewModel} kind="vault_auto_store" />
      </Group>
      <Group title="互动通知">
        <NotifyKindRow viewModel={viewModel} kind="comment" />
        <ThinDivider inset={16} />
        <NotifyKindRow viewModel={viewModel} kind="birthday" note="提前7天" />
      </Group>
      <Group title="小助手通知">
        <NotifyKindRow viewModel={viewModel} kind="assistant" />
      </Group>
      <Group title="活动通知">
        <PageRow title="活动通知" path="/mine/notify_set/act" />
      </Group>
    </NotifySettingsScaffold>
  )
}

/** While notifications are off. */
function PermissionCard({ viewModel }: { viewModel: NotifySetVM }) {
  const isPermitted = useObservable(viewModel.isPermitted)
  return (
    <ShadowCard className={classes(styles.card, styles.row)}>
      <span className="medium14_333333">通知权限</span>
      {!isPermitted && (
        <TapGuard
          className={classes(styles.help, 'regular13_999999')}
          onTap={() => viewModel.openPermissionGuide()}
        >
          如何开启？
        </TapGuard>
      )}
      <ToggleSwitch
        isSmall
        label="通知权限"
        value={false}
        onChange={(on) => viewModel.switchNotifications(on)}
      />
    </ShadowCard>
  )
}

function Group({ title, children }: { title: string; children: ReactNode }) {
  return (
    <section aria-label={title}>
      <h2 className={classes(styles.group, 'regular14_999999')}>{title}</h2>
      <ShadowCard className={styles.card}>{children}</ShadowCard>
    </section>
  )
}

function PageRow({ title, path }: { title: string; path: RoutePath }) {
  return <SettingsRow title={title} onTap={() => appRouter().push(path)} />
}
