import { type FocusEvent, type KeyboardEvent, type MouseEvent, useEffect, useRef, useState } from 'react'
import { onScreenKeyboard } from '../../host/onScreenKeyboard'
import { classes } from '../classes'
import check from '../icons/check-white.svg'
import { dismissOverlay, isOverlayShowing, showOverlay } from '../overlay'
import { pointsOf } from '../screen'
import { TapGuard } from '../TapGuard'
import { TapLock } from '../TapLock'
import { showToast } from '../toast'
import { useObservable } from '../useObservable'
import styles from './KeyboardInputSheet.module.css'
import { keepInSight, type RowInSight } from './keepInSight'

interface Options {
  hintText: string
  maxLength: number
  initialText?: string
  /** Grows with the text and counts it. */
  multiLine?: boolean
  /** Takes nothing else. */
  digitsOnly?: boolean
  /** A check mark when there is none. */
  buttonText?: string
  /** A row of the page that the sheet mustn't cover. */
  target?: RowInSight
  /** Given the text as typed, which may be blank. It closes the sheet, by its tag. */
  onSubmit(text: string): unknown
}

export const keyboardInputTag = 'keyboard_input'

/** Types one short text above the keyboard. The sheet goes when the keyboard goes. */
export async function showKeyboardInputSheet(options: Options): Promise<boolean | undefined> {
  if (isOverlayShowing(keyboardInputTag)) return undefined
  return showOverlay<boolean>(<KeyboardInputSheet {...options} />, { tag: keyboardInputTag, align: 'bottom' })
}

function KeyboardInputSheet({
  hintText,
  maxLength,
  initialText = '',
  multiLine = false,
  digitsOnly = false,
  buttonText,
  target,
  onSubmit,
}: Options) {
  const [text, setText] = useState(initialText)
  const sheet = useRef<HTMLElement>(null)
  const field = useRef<HTMLTextAreaElement>(null)
  const { height, covers } = useObservable(onScreenKeyboard())
  const wasOpen = useRef(false)
  // The Enter key sends as well, and is as impatient as a finger.
  const [lock] = useState(() => new TapLock())

  useEffect(() => field.current?.focus(), [])
  useEffect(() => {
    if (wasOpen.current && height === 0) dismissOverlay(keyboardInputTag)
    wasOpen.current = height > 0
  }, [height])
  useEffect(() => {
    if (!target) return
    const timer = setTimeout(() => sheet.current && keepInSight(target, sheet.current), 500)
    return () => clearTimeout(timer)
  }, [target])

  const type = (typed: string) => {
    const text = multiLine ? typed : typed.replaceAll('\n', ' ')
    setText(digitsOnly ? text.replaceAll(/\D/g, '').slice(0, maxLength) : text)
  }
  const submit = () => lock.run(() => (text === '' ? showToast('请输入内容') : onSubmit(text)))
  const typeKey = (event: KeyboardEvent) => {
    if (event.key === 'Escape') return dismissOverlay(keyboardInputTag)
    if (event.key !== 'Enter' || multiLine || event.nativeEvent.isComposing) return
    event.preventDefault()
    void submit()
  }
  // A tap on the button leaves the focus, and with it the keyboard, where it is.
  const holdFocus = (event: MouseEvent) => event.target !== field.current && event.preventDefault()
  // A desktop has no keyboard that could go: there the sheet goes with the focus.
  const leave = (event: FocusEvent) => {
    const isInside = event.currentTarget.contains(event.relatedTarget)
    if (!isInside && height === 0 && document.hasFocus()) dismissOverlay(keyboardInputTag)
  }
  return (
    <section
      ref={sheet}
      className={styles.sheet}
      style={{ marginBottom: pointsOf(covers) }}
      aria-label={hintText}
      onMouseDown={holdFocus}
      onBlur={leave}
      onKeyDown={typeKey}
    >
      <div className={classes(styles.box, multiLine && styles.tall)}>
        <textarea
          ref={field}
          rows={multiLine ? 2 : 1}
          placeholder={hintText}
          aria-label={hintText}
          // A number may be pasted with the words around it.
          maxLength={digitsOnly ? undefined : maxLength}
          inputMode={digitsOnly ? 'numeric' : 'text'}
          enterKeyHint={multiLine ? 'enter' : 'done'}
          value={text}
          onChange={(event) => type(event.target.value)}
        />
        {multiLine && (
          <span className={styles.count}>
            {text.length}/{maxLength}
          </span>
        )}
      </div>
      <TapGuard
        className={classes(styles.send, text.trim() !== '' && styles.active)}
        onTap={submit}
        aria-label={buttonText ?? '确定'}
      >
        {buttonText ?? <img src={check} alt="" width={26} height={20} />}
      </TapGuard>
    </section>
  )
}
