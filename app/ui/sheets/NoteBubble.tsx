import { type FocusEvent, type KeyboardEvent, useEffect, useRef, useState } from 'react'
import { trackCmgoEvent } from '../../core/analytics'
import { classes } from '../classes'
import check from '../icons/check-white.svg'
import { dismissOverlay, showOverlay } from '../overlay'
import styles from './NoteBubble.module.css'
import { useFieldAboveKeyboard } from './useFieldAboveKeyboard'

const longestRemark = 25
export const remarkHint = `点击输入备注 0/${longestRemark}`

interface Props {
  /** Without it and `longest` a remark is asked for. */
  hint?: string
  longest?: number
  initialText?: string
  /** The first three are offered. */
  quickNotes?: readonly string[]
  onConfirm(text: string): void
}

const tag = 'remark_dialog'

export function showRemarkDialog(props: Props): void {
  void showOverlay(<NoteBubble {...props} />, { tag, align: 'bottom' })
}

/** A line of text above the keyboard. When that goes it is taken as typed; `KeyboardInputSheet` drops it. */
function NoteBubble({
  hint = remarkHint,
  longest = longestRemark,
  initialText = '',
  quickNotes = [],
  onConfirm,
}: Props) {
  const [text, setText] = useState(initialText)
  const [chosenNote, setChosenNote] = useState(initialText)
  const isDone = useRef(false)
  const offered = quickNotes.slice(0, 3)
  useEffect(() => {
    if (offered.length > 0) trackCmgoEvent('NoteBubble.IM')
  }, [offered.length])

  const confirm = () => {
    // Closing the bubble takes the focus away, which would confirm a second time.
    if (isDone.current) return
    isDone.current = true
    dismissOverlay(tag)
    onConfirm(text)
  }
  const { field, sheet } = useFieldAboveKeyboard<HTMLInputElement>(confirm)
  // A desktop has no keyboard to hide: it is gone when the focus leaves the bubble.
  const leave = (event: FocusEvent) => {
    if (!event.currentTarget.contains(event.relatedTarget)) confirm()
  }
  const typeKey = (event: KeyboardEvent) => {
    if (event.key !== 'Enter' || event.nativeEvent.isComposing) return
    // Or it would press the button that gets the focus back.
    event.preventDefault()
    confirm()
  }
  const type = (typed: string) => {
    setText(typed)
    if (typed !== chosenNote) setChosenNote('')
  }
  const takeNote = (note: string) => {
    trackCmgoEvent('NoteBubble.CK')
    setText(note)
    setChosenNote(note)
    field.current?.focus()
  }
  return (
    <section {...sheet} className={styles.bubble} aria-label="备注" onBlur={leave}>
      <div className={styles.row}>
        <div className={styles.field}>
          <input
            ref={field}
            aria-label="备注"
            placeholder={initialText || hint}
            maxLength={longest}
            value={text}
            onChange={(event) => type(event.target.value)}
            onKeyDown={typeKey}
          />
          {text.length >= longest && (
            <span>
              {text.length}/{longest}
            </span>
          )}
        </div>
        <button type="button" className={styles.confirm} onClick={confirm} aria-label="确定">
          <img src={check} alt="" width={24} height={24} />
        </button>
      </div>
      {offered.length > 0 && (
        <div className={styles.notes}>
          {offered.map((note) => (
            <button
              key={note}
              type="button"
              className={classes(styles.note, note === chosenNote && styles.chosen)}
              onClick={() => takeNote(note)}
            >
              {note}
            </button>
          ))}
        </div>
      )}
    </section>
  )
}
