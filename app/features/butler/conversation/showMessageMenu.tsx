import { packageText } from '../../../core/texts/packageTexts'
import { copyText } from '../../../host/device'
import { showOverlay } from '../../../ui/overlay'
import { rectOnPhone, screenHeight, screenWidth } from '../../../ui/screen'
import { showToast } from '../../../ui/toast'
import { revokeMessage } from '../../chat/conversations'
import type { ImMessage } from '../../chat/imTypes'
import { isOwnSideMessage, textOfMessage } from './keeperMessages'
import styles from './showMessageMenu.module.css'

/** Above the text that is held: copy it, or take back what one has written oneself. */
export function showMessageMenu(message: ImMessage, bubble: HTMLElement): void {
  const { x, y, width } = rectOnPhone(bubble.querySelector('p') ?? bubble)
  // The layer's middle is where it is placed from.
  const place = { left: x + width / 2 - screenWidth() / 2, top: Math.max(y, 150) - 8 - screenHeight() / 2 }
  const isOwn = isOwnSideMessage(message)
  const copy = async () => {
    if (await copyText(textOfMessage(message))) showToast(packageText('mx_im', 'copySuccessful'))
  }
  const recall = async () => {
    if (!(await revokeMessage(message.body.id))) showToast('撤回失败，请稍后再试')
  }
  void showOverlay(
    (close) => {
      const entry = (text: string, act: () => unknown) => (
        <button
          type="button"
          onClick={() => {
            close()
            void act()
          }}
        >
          {text}
        </button>
      )
      return (
        <section className={styles.menu} style={place} aria-label="更多操作">
          {entry(packageText('mx_im', 'copy'), copy)}
          {isOwn && entry(packageText('mx_im', 'recall'), recall)}
        </section>
      )
    },
    { animation: 'fade', maskColor: 'transparent' },
  )
}
