import { usualReminder } from '../../../../shared/records/notifySettings'
import { ShadowCard } from '../../../ui/buttons'
import { classes } from '../../../ui/classes'
import edit from '../../../ui/icons/edit.svg'
import { ThinDivider } from '../../../ui/marks'
import { SettingsRow } from '../../../ui/rows'
import { TapGuard } from '../../../ui/TapGuard'
import { ToggleSwitch } from '../../../ui/ToggleSwitch'
import { useObservable } from '../../../ui/useObservable'
import styles from './BookkeepingNotifyPage.module.css'
import type { DailyReminderVM } from './DailyReminderVM'
import settingsStyles from './NotifySettingsPage.module.css'
import { NotifySettingsScaffold } from './NotifySettingsScaffold'

export function BookkeepingNotifyPage({ viewModel }: { viewModel: DailyReminderVM }) {
  const { enable, daily } = useObservable(viewModel.settings)
  const { target, time } = viewModel
  return (
    <NotifySettingsScaffold title="记账通知" viewModel={viewModel}>
      <ShadowCard className={settingsStyles.card}>
        <div className={settingsStyles.row}>
          <span className="medium14_333333">每天提醒记账</span>
          <ToggleSwitch
            isSmall
            label="每天提醒记账"
            value={enable === true && daily.enable === true}
            onChange={(on) => viewModel.switchReminder(on)}
          />
        </div>
        <ThinDivider inset={16} />
        <SettingsRow
          title="提醒用户"
          value={target.label}
          valueStyle="regular14_666666"
          onTap={() => viewModel.editTarget()}
        />
        <ThinDivider inset={16} />
        <SettingsRow
          title="提醒时间"
          value={`每天 ${time}`}
          valueStyle="regular14_666666"
          onTap={() => viewModel.editTime()}
        />
        <ThinDivider inset={16} />
        <TapGuard className={styles.words} onTap={() => viewModel.editContent()}>
          <span className="medium14_333333">提醒文案</span>
          <div className={classes(styles.box, 'regular13_666666')}>
            <span>{daily.content || '点击输入'}</span>
            <img src={edit} alt="" width={20} height={20} />
          </div>
          <span className="regular13_999999">未输入默认提醒：”{usualReminder}“</span>
        </TapGuard>
      </ShadowCard>
    </NotifySettingsScaffold>
  )
}
