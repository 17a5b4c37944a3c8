import type { EmojiTextModel } from '../../../../shared/records/bill'
import { classes } from '../../../ui/classes'
import { Emoji } from '../../../ui/Emoji'
import { TapGuard } from '../../../ui/TapGuard'
import styles from './EmojiChoiceButton.module.css'

interface Props {
  choice: EmojiTextModel
  className?: string | undefined
  onTap(): unknown
}

/** One emoji to answer a bill with. */
export function EmojiChoiceButton({ choice: { emoji, text }, className, onTap }: Props) {
  return (
    <TapGuard className={classes(styles.choice, className)} aria-label={text} onTap={onTap}>
      <Emoji emoji={emoji} size={26} />
    </TapGuard>
  )
}
