import { RoundBackButton } from '../../../ui/buttons'
import settings from '../../../ui/icons/settings.svg'
import { TapGuard } from '../../../ui/TapGuard'
import { ButlerAvatarView } from '../ButlerAvatarView'
import { useChatInput } from '../conversation/ChatInput'
import { ReceivingSign } from '../conversation/ReceivingSign'
import styles from './PreviewTopBar.module.css'

interface Props {
  onSettings?: () => unknown
  isReceiving?: boolean
}

/** Looks as over a chat. */
export function PreviewTopBar({ onSettings, isReceiving = false }: Props) {
  const input = useChatInput()
  return (
    <header className={styles.bar} onPointerDown={() => input.hideChatKeyboard()}>
      <RoundBackButton fill="none" shadow="none" />
      {isReceiving ? (
        <ReceivingSign />
      ) : (
        <p>
          <ButlerAvatarView size={32} radius={8} />
          小管家
        </p>
      )}
      <TapGuard aria-label="聊天设置" onTap={() => onSettings?.()}>
        <img src={settings} alt="" width={24} height={24} />
      </TapGuard>
    </header>
  )
}
