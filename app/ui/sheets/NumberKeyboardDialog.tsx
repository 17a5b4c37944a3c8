import { useLayoutEffect, useRef } from 'react'
import { evaluateAmountExpression } from '../keypad/amountCalculator'
import { NumberKeypad, type NumberKeypadProps } from '../keypad/NumberKeypad'
import { dismissOverlay, showOverlay } from '../overlay'
import { liftPage } from './keepInSight'
import styles from './NumberKeyboardDialog.module.css'

interface Options extends Omit<NumberKeypadProps, 'onConfirm'> {
  /** Given what the field shows: the text as typed, and its value once the keypad is closed. */
  onChange(text: string): void
  /** Without it every amount closes the keypad. */
  canConfirm?(value: string): boolean
  /** It may stand so low that the keypad would cover it. */
  field?: Element | null
}

export const numberKeyboardTag = 'number_keyboard_dialog'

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

function NumberKeyboardDialog({ field, canConfirm = () => true, ...options }: Options) {
  const sheet = useRef<HTMLDivElement>(null)
  useLayoutEffect(() => (field && sheet.current ? liftPage(field, sheet.current) : undefined), [field])
  const confirm = (value: string) => canConfirm(value) && dismissOverlay(numberKeyboardTag)
  return (
    <div ref={sheet} className={styles.sheet}>
      <NumberKeypad {...options} onConfirm={confirm} />
    </div>
  )
}
