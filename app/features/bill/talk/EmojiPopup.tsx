import { useState } from 'react'
import type { EmojiTextModel } from '../../../../shared/records/bill'
import { Emoji } from '../../../ui/Emoji'
import { adaptHeight, pointsOf, screenHeight } from '../../../ui/screen'
import styles from './EmojiPopup.module.css'

const perRow = 6
const mostRows = 3
const emojiSize = 26
/** Rows that scroll stand further apart, so that a part of the last one shows that there is more. */
const scrolledRowHeight = 40
const padding = 4
const gap = 10
const highest = 10
/** The room that one in the middle of the screen takes. */
const heightWithoutAnchor = 260

interface Props {
  emojis: readonly EmojiTextModel[]
  anchor: HTMLElement | null
  offset: number
  onPick(emoji: string): void
  close(): void
}

/** A bubble of emoji that floats above what was tapped. */
export function EmojiPopup({ emojis, anchor, offset, onPick, close }: Props) {
  const rows = Math.ceil(emojis.length / perRow)
  const shown = Math.min(rows, mostRows)
  const height = adaptHeight(16) + (shown - 1) * adaptHeight(8) + shown * emojiSize
  const rowHeight = (height - 2 * padding) / shown
  // The anchor may move or go while the pop-up is open.
  const [bottom] = useState(() => screenHeight() - topAbove(anchor, height, offset) - height)
  const pick = (emoji: string) => {
    onPick(emoji)
    close()
  }
  return (
    <div className={styles.popup} style={{ bottom }}>
      <div className={styles.grid} style={{ height, padding: `${padding}px 8px` }}>
        {emojis.map(({ emoji, text }) => (
          <button
            key={emoji}
            type="button"
            aria-label={text}
            style={{ height: rows > mostRows ? scrolledRowHeight : rowHeight }}
            onClick={() => pick(emoji)}
          >
            <Emoji emoji={emoji} size={emojiSize} />
          </button>
        ))}
      </div>
    </div>
  )
}

/** In the middle of the screen when there is nothing to stand above. */
function topAbove(anchor: HTMLElement | null, height: number, offset: number): number {
  const phone = document.getElementById('phone')
  if (!anchor?.isConnected || !phone) return (screenHeight() - heightWithoutAnchor) / 2
  const top = pointsOf(anchor.getBoundingClientRect().top - phone.getBoundingClientRect().top)
  return Math.max(highest, top - height - gap - offset)
}
