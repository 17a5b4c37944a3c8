import { BottomButtonBar } from '../../../ui/buttons'
import { showOverlay } from '../../../ui/overlay'
import picture from '../../../ui/pictures/feature-chat.svg'
import { adaptHeight } from '../../../ui/screen'
import styles from './AiChatGuideDialog.module.css'

/** Says what the butler's chat can do. True when the person wants to try; nothing when they put it away. */
export function showAiChatGuideDialog(): Promise<true | undefined> {
  return showOverlay<true>((close) => <AiChatGuideDialog accept={() => close(true)} />, {
    tag: 'butlerGuideDialog',
    align: 'bottom',
  })
}

function AiChatGuideDialog({ accept }: { accept(): void }) {
  return (
    <section className={styles.sheet} aria-label="AI聊天记账">
      <img src={picture} alt="" style={{ height: adaptHeight(207) }} />
      <p className="medium15_333333">说一句“午饭25”，小管家就帮你们记好啦～</p>
      <BottomButtonBar onTap={accept}>去聊聊</BottomButtonBar>
    </section>
  )
}
