import { appRouter } from '../../../core/router'
import { ShadowCard } from '../../../ui/buttons'
import camera from '../../../ui/icons/camera-badge.svg'
import edit from '../../../ui/icons/edit.svg'
import { ThinDivider } from '../../../ui/marks'
import { SettingSwitchRow, SettingsRow } from '../../../ui/rows'
import { TapGuard } from '../../../ui/TapGuard'
import { TitledPageScaffold } from '../../../ui/TitledPageScaffold'
import { useObservable } from '../../../ui/useObservable'
import { ButlerAvatarView } from '../ButlerAvatarView'
import { reportChat } from '../conversation/reportChat'
import styles from './ButlerChatSettingsPage.module.css'
import { type ButlerChatSettingsViewModel, truncatePersonaText } from './ButlerChatSettingsViewModel'

const openButlerSettings = () => appRouter().push('/butler/butler_setting_page')
/** Its words stand below those of the larger card. */
const ownCard = { isCard: true, hasMargin: false, padding: '22px' }

export function ButlerChatSettingsPage({ viewModel }: { viewModel: ButlerChatSettingsViewModel }) {
  const { reply = true, chatter = true } = useObservable(viewModel.butler) ?? {}
  return (
    <TitledPageScaffold title="聊天设置" bodyTop={0}>
      <div className={styles.page}>
        <Persona viewModel={viewModel} />
        <ShadowCard className={styles.card}>
          <SettingsRow title="AI管家设置" padding="16px" onTap={openButlerSettings} />
          <ThinDivider inset={8} />
          <SettingSwitchRow
            title="AI聊天消息回复"
            hasShadow={false}
            value={reply}
            onChange={() => viewModel.toggleButlerReply()}
          >
            <p className={styles.about}>
              关闭状态下，AI不会再回复你的聊天消息，但是仍能获取到聊天中的账单信息，并智能完成记账哦~
            </p>
          </SettingSwitchRow>
          <ThinDivider inset={8} />
          <SettingSwitchRow
            title="AI话痨模式"
            hasShadow={false}
            value={chatter}
            onChange={() => viewModel.toggleButlerChatter()}
          >
            <p className={styles.about}>开启状态下，AI回复的消息内容文字将会更多~</p>
          </SettingSwitchRow>
        </ShadowCard>
        <SettingsRow {...ownCard} title="清空聊天记录" onTap={() => viewModel.confirmClearChatHistory()} />
        <SettingsRow {...ownCard} title="举报" onTap={reportChat} />
        <p className={styles.notice}>聊天内容由AI生成，请仔细甄别，并合法使用</p>
      </div>
    </TitledPageScaffold>
  )
}

function Persona({ viewModel }: { viewModel: ButlerChatSettingsViewModel }) {
  const butler = useObservable(viewModel.butler)
  const changeAvatar = () => viewModel.updateButlerAvatar()
  return (
    <section className={styles.persona}>
      <TapGuard className={styles.avatar} aria-label="更换头像" onTap={changeAvatar}>
        <ButlerAvatarView size={88} />
        <img src={camera} alt="" width={28} height={28} />
      </TapGuard>
      <TapGuard className={styles.name} onTap={changeAvatar}>
        <span>{butler?.keeper_name || '小啾朵'}</span>
        <img src={edit} alt="" width={20} height={20} />
      </TapGuard>
      <p className="regular13_666666">
        {truncatePersonaText(butler?.character_desc ?? '')}
        <TapGuard className={styles.more} onTap={openButlerSettings}>
          更多设定 &gt;
        </TapGuard>
      </p>
    </section>
  )
}
