import { type CSSProperties, type FocusEvent, type KeyboardEvent, useEffect, useRef, useState } from 'react'
import { characterCount, firstCharacters } from '../../../shared/characters'
import type { Unsaved } from '../../core/Unsaved'
import { classes } from '../classes'
import { GrowingField } from '../GrowingField'
import check from '../icons/check-white.svg'
import { showOverlay } from '../overlay'
import { TapGuard } from '../TapGuard'
import { TapLock } from '../TapLock'
import { showToast } from '../toast'
import styles from './KeyboardInputSheet.module.css'
import { keepInSight, type RowInSight } from './keepInSight'
import { useFieldAboveKeyboard } from './useFieldAboveKeyboard'

interface Options {
  /** By it the sheet is closed. */
  tag?: string
  hintText: string
  hintColor?: string
  maxLength: number
  initialText?: string
  /** What is typed stands there again until its owner forgets it, also when the sheet was put away. */
  unsaved?: Unsaved<string>
  /** Grows with the text and counts it. */
  multiLine?: boolean
  /** An emoji of several parts is one of `maxLength`, as people count. */
  countsCharacters?: boolean
  /** For a code: takes nothing else. */
  digitsOnly?: boolean
  /** The button is always ready: an empty text too is given to `onSubmit`. */
  takesNothing?: boolean
  /** A check mark when there is none. */
  buttonText?: string
  /** A row of the page that the sheet mustn't cover. */
  target?: RowInSight
  /** Behind the sheet. */
  maskColor?: string
  /** Given the text as typed, which may be blank. It closes the sheet, by its tag. */
  onSubmit(text: string): unknown
}

export const keyboardInputTag = 'keyboard_input'

/** Types one short text above the keyboard. The sheet goes when the keyboard goes. */
export function showKeyboardInputSheet(options: Options): Promise<boolean | undefined> {
  const { tag = keyboardInputTag, maskColor } = options
  return showOverlay<boolean>((close) => <KeyboardInputSheet {...options} close={close} />, {
    tag,
    align: 'bottom',
    debounce: true,
    ...(maskColor && { maskColor }),
  })
}

function KeyboardInputSheet({
  close,
  hintText,
  hintColor,
  maxLength,
  initialText = '',
  unsaved,
  multiLine = false,
  countsCharacters = false,
  digitsOnly = false,
  takesNothing = false,
  buttonText,
  target,
  onSubmit,
}: Omit<Options, 'tag' | 'maskColor'> & { close(): void }) {
  const [text, setText] = useState(() => unsaved?.value || initialText)
  const box = useRef<HTMLElement>(null)
  const { field, sheet, isKeyboardOpen } = useFieldAboveKeyboard<HTMLTextAreaElement>(close)
  // The Enter key sends as well, and is as impatient as a finger.
  const [lock] = useState(() => new TapLock())

  useEffect(() => {
    if (!target) return
    const timer = setTimeout(() => box.current && keepInSight(target, box.current), 500)
    return () => clearTimeout(timer)
  }, [target])

  const type = (typed: string) => {
    const line = multiLine ? typed : typed.replaceAll('\n', ' ')
    const fitting = countsCharacters ? firstCharacters(line, maxLength) : line
    const text = digitsOnly ? line.replaceAll(/\D/g, '').slice(0, maxLength) : fitting
    setText(text)
    if (text) unsaved?.keep(text)
    else unsaved?.forget()
  }
  const submit = () =>
    lock.run(() => (text === '' && !takesNothing ? showToast('请输入内容') : onSubmit(text)))
  const typeKey = (event: KeyboardEvent) => {
    if (event.key !== 'Enter' || multiLine || event.nativeEvent.isComposing) return
    event.preventDefault()
    void submit()
  }
  // A desktop has no keyboard that could go: there the sheet goes with the focus.
  const leave = (event: FocusEvent) => {
    const isInside = event.currentTarget.contains(event.relatedTarget)
    if (!isInside && !isKeyboardOpen && document.hasFocus()) close()
  }
  return (
    <section
      {...sheet}
      ref={box}
      className={classes(styles.sheet, digitsOnly && styles.ofCode)}
      aria-label={hintText}
      onBlur={leave}
      onKeyDown={typeKey}
    >
      <div
        className={classes(styles.box, multiLine && styles.tall)}
        style={{ '--hint': hintColor } as CSSProperties}
      >
        <GrowingField
          ref={field}
          rows={multiLine ? 2 : 1}
          placeholder={hintText}
          aria-label={hintText}
          // A number may be pasted with the words around it.
          maxLength={digitsOnly || countsCharacters ? undefined : maxLength}
          inputMode={digitsOnly ? 'numeric' : 'text'}
          enterKeyHint={multiLine ? 'enter' : 'done'}
          value={text}
          onChange={(event) => type(event.target.value)}
        />
        {multiLine && (
          <span className={styles.count}>
            {countsCharacters ? characterCount(text) : text.length}/{maxLength}
          </span>
        )}
      </div>
      <TapGuard
        className={classes(styles.send, (takesNothing || text.trim() !== '') && styles.active)}
        onTap={submit}
        aria-label={buttonText ?? '确定'}
      >
        {buttonText ? <span>{buttonText}</span> : <img src={check} alt="" width={26} height={20} />}
      </TapGuard>
    </section>
  )
}
