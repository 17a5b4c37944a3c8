import { useLayoutEffect, useRef } from 'react'
import { evaluateAmountExpression } from '../keypad/amountCalculator'
import { NumberKeypad, type NumberKeypadProps } from '../keypad/NumberKeypad'
import { dismissOverlay, showOverlay } from '../overlay'
import { liftPage } from './keepInSight'
import styles from './NumberKeyboardDialog.module.css'

interface Options extends NumberKeypadProps {
  /** Given what the field shows: the text as typed, and its value once the keypad is closed. */
  onChange(text: string): void
  /** It may stand so low that the keypad would cover it. */
  field?: Element | null
}

export const numberKeyboardTag = 'number_keyboard_dialog'

/** What "确认" usually does: the field gets the value as the keypad closes. */
export const closeNumberKeyboard = () => dismissOverlay(numberKeyboardTag)

/** Types an amount into a field of the page, which stays in sight. However it closes, no sum is left there. */
export async function showNumberKeyboardDialog(options: Options): Promise<void> {
  let text = options.initialText ?? ''
  const change = (next: string) => {
    text = next
    options.onChange(next)
  }
  await showOverlay(<NumberKeyboardDialog {...options} onChange={change} />, {
    tag: numberKeyboardTag,
    align: 'bottom',
    maskColor: 'transparent',
  })
  const value = text && (evaluateAmountExpression(text) ?? '')
  if (value !== text) change(value)
}

function NumberKeyboardDialog({ field, ...options }: Options) {
  const sheet = useRef<HTMLDivElement>(null)
  useLayoutEffect(() => (field && sheet.current ? liftPage(field, sheet.current) : undefined), [field])
  return (
    <div ref={sheet} className={styles.sheet}>
      <NumberKeypad {...options} />
    </div>
  )
}
