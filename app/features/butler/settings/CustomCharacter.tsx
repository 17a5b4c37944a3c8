import { characterCount } from '../../../../shared/characters'
import { longestCharacterDescription } from '../../../../shared/records/butler'
import { classes } from '../../../ui/classes'
import { showCustomMessageDialog } from '../../../ui/dialogs/CustomMessageDialog'
import edit from '../../../ui/icons/edit.svg'
import refresh from '../../../ui/icons/refresh.svg'
import { dismissOverlay } from '../../../ui/overlay'
import { keyboardInputTag, showKeyboardInputSheet } from '../../../ui/sheets/KeyboardInputSheet'
import { TapGuard } from '../../../ui/TapGuard'
import { unsavedText } from '../../account/unsaved'
import styles from './ButlerCharacterDialog.module.css'
import { randomCharacterDescription } from './randomCharacterDescription'

/** Until the sheet around it is confirmed. */
export const unsavedCharacter = unsavedText('character')

interface Props {
  description: string
  onDescribe(description: string): void
}

/** A personality in one's own words. */
export function CustomCharacter({ description, onDescribe }: Props) {
  const write = () =>
    void showKeyboardInputSheet({
      hintText: '请输入',
      maxLength: longestCharacterDescription,
      initialText: description,
      unsaved: unsavedCharacter,
      multiLine: true,
      countsCharacters: true,
      onSubmit(text) {
        if (!text.trim()) return
        dismissOverlay(keyboardInputTag)
        onDescribe(text)
      },
    })
  const draw = async () => {
    const isWanted = await showCustomMessageDialog({
      title: '是否随机性格和描述？',
      content: '随机为小管家生成人设和性格，看看你能随机到一个怎样的小管家呢～',
      buttons: 'both',
    })
    const drawn = isWanted && randomCharacterDescription()
    if (!drawn) return
    unsavedCharacter.forget()
    onDescribe(drawn)
  }
  return (
    <div className={styles.page}>
      <div className={classes(styles.card, styles.typed)}>
        <header>
          <h3 className="medium14_999999">自定义人设描述</h3>
          <TapGuard className={styles.draw} onTap={draw} aria-label="随机人设">
            <img src={refresh} alt="" width={20} height={20} />
          </TapGuard>
        </header>
        <button type="button" className={styles.words} onClick={write}>
          {description || (
            <span className={styles.hint}>
              <img src={edit} alt="" width={20} height={20} />
              点击输入描述文字
            </span>
          )}
        </button>
        <p className={styles.count}>
          {characterCount(description)}/{longestCharacterDescription}
        </p>
      </div>
      <p className={styles.note}>小管家会记住这段描述，说话还是暖心管家的语气</p>
    </div>
  )
}
