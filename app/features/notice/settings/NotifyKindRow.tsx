import type { NotifyKind } from '../../../../shared/records/notifySettings'
import { ToggleSwitch } from '../../../ui/ToggleSwitch'
import styles from './NotifySettingsPage.module.css'
import type { NotifySetVM } from './NotifySetVM'

const kinds = {
  every_time: { title: '对方每次记账通知我', set: 'setEveryTimeNotify' },
  self_vault_store: { title: '我的攒钱金额通知', set: 'setOwnVaultNotify' },
  ta_vault_store: { title: '对方的攒钱金额通知', set: 'setPartnerVaultNotify' },
  vault_auto_store: { title: '自动攒计划扣款通知', set: 'setAutoSaveDeductionNotify' },
  comment: { title: '对方评论通知', set: 'setCommentNotify' },
  birthday: { title: '对方生日通知', set: 'setBirthdayNotify' },
  assistant: { title: '助手目标进度通知', set: 'setAssistantNotify' },
  check_in_challenge: { title: '打卡活动', set: 'setCheckInChallengeNotify' },
} as const satisfies Record<NotifyKind, { title: string; set: keyof NotifySetVM }>

interface Props {
  viewModel: NotifySetVM
  kind: NotifyKind
  /** After the title. */
  note?: string
}

/** The switch of one kind of thing that the phone may tell. */
export function NotifyKindRow({ viewModel, kind, note }: Props) {
  const { title, set } = kinds[kind]
  const settings = viewModel.settings.value
  return (
    <div className={styles.row}>
      <span className="medium14_333333">{title}</span>
      {note && <span className="regular13_999999">{note}</span>}
      <ToggleSwitch
        isSmall
        label={title}
        value={settings.enable === true && settings[kind] === true}
        onChange={(on) => viewModel.switchKind(on, viewModel[set])}
      />
    </div>
  )
}
