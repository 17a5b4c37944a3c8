import type { NotifySettingsModel } from '../../../../shared/records/notifySettings'
import { trackEvent } from '../../../core/analytics'
import { useObservable } from '../../../ui/useObservable'
import type { NotifySetVM } from '../settings/NotifySetVM'
import { NotificationSwitchRow } from './NotificationSwitchRow'
import { promptEnableNotifications } from './notifyPrompts'

interface Guide {
  title: string
  name: string
  /** What nobody hears without it, and where the question comes up. */
  reason: string
  from: string
  margin?: string | undefined
  /** Whoever has it on when the page opens needs no guide. One that has shown stays. */
  isNeeded(first: NotifySettingsModel | null): boolean
  isOn(settings: NotifySettingsModel): boolean | null
  set(viewModel: NotifySetVM, on: boolean): unknown
}

interface Props {
  /** Of the page, which makes it with `new NotifySetVM({ page: this })`. */
  viewModel: NotifySetVM
}

function NotifyGuide({ viewModel, guide }: Props & { guide: Guide }) {
  const settings = useObservable(viewModel.settings)
  if (!guide.isNeeded(viewModel.settingsSnapshot)) return null
  const change = (on: boolean) => {
    trackEvent('notice_guide_ck', { ck_function_name: guide.name })
    if (on && settings.enable === false) void promptEnableNotifications(guide.reason, guide.from)
    else void guide.set(viewModel, on)
  }
  return (
    <NotificationSwitchRow
      title={guide.title}
      name={guide.name}
      value={settings.enable !== false && guide.isOn(settings) === true}
      onChanged={change}
      margin={guide.margin}
    />
  )
}

const hasVaultNotices = (settings: NotifySettingsModel) =>
  settings.self_vault_store || settings.ta_vault_store

const vaults: Guide = {
  title: '攒钱通知',
  name: '小金库-攒钱通知',
  reason: '开启后可及时收到小金库攒钱消息',
  from: '小金库列表',
  margin: '0 0 16px',
  isNeeded: (first) => !first || !hasVaultNotices(first) || first.enable === false,
  isOn: hasVaultNotices,
  set: (viewModel, on) => viewModel.setVaultSavingNotify(on),
}

const checkIns: Guide = {
  title: '挑战打卡提醒',
  name: '打卡挑战-提醒打卡',
  reason: '开启后可及时收到记账打卡提醒',
  from: '记账打卡页',
  isNeeded: (first) => first?.check_in_challenge === false || first?.enable === false,
  isOn: (settings) => settings.check_in_challenge,
  set: (viewModel, on) => viewModel.setCheckInChallengeNotify(on),
}

const comments: Guide = {
  title: '对方评论提醒',
  name: '通知-对方评论提醒',
  reason: '开启后可及时收到对方评论消息',
  from: '消息通知',
  margin: '16px 0 0',
  isNeeded: (first) => first?.comment === false || first?.enable === false,
  isOn: (settings) => settings.comment,
  set: (viewModel, on) => viewModel.setCommentNotify(on),
}

export const VaultNotifyGuide = (props: Props) => <NotifyGuide {...props} guide={vaults} />
export const CheckInNotifyGuide = (props: Props) => <NotifyGuide {...props} guide={checkIns} />
export const CommentNotifyGuide = (props: Props) => <NotifyGuide {...props} guide={comments} />
