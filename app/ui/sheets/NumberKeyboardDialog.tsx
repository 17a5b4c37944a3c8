import { useState } from 'react'
import { AmountCalculator, evaluateAmountExpression } from '../keypad/amountCalculator'
import { CalculatorBtnType } from '../keypad/CalculatorBtnType'
import { Key } from '../keypad/Key'
import { showOverlay } from '../overlay'
import styles from './NumberKeyboardDialog.module.css'

interface Options {
  initialText?: string
  /** Shows a minus key. */
  allowNegative?: boolean
  /** The first digit that doesn't fit any more replaces the text that was given. */
  calculatorOption?: boolean
  /** The page shows the text in a field of its own. */
  onChange?(text: string): void
  /** Given the value, such as "12.50". It closes the keypad, by its tag. */
  onConfirm(value: string): void
}

export const numberKeyboardTag = 'number_keyboard_dialog'

const { n_0, n_1, n_2, n_3, n_4, n_5, n_6, n_7, n_8, n_9, del, minus, dot, confirm } = CalculatorBtnType

/** Types an amount into a field of the page, which stays in sight. */
export function showNumberKeyboardDialog(options: Options): Promise<void> {
  return showOverlay<void>(<NumberKeyboardDialog {...options} />, {
    tag: numberKeyboardTag,
    align: 'bottom',
    maskColor: 'transparent',
  })
}

function NumberKeyboardDialog({
  initialText = '',
  allowNegative = false,
  calculatorOption = false,
  onChange,
  onConfirm,
}: Options) {
  const [calculator] = useState(() => new AmountCalculator(calculatorOption))
  const [text, setText] = useState(initialText)
  const change = (next: string) => {
    if (next === text) return
    setText(next)
    onChange?.(next)
  }
  const press = (key: CalculatorBtnType) => {
    if (key !== confirm) return change(calculator.type(text, key))
    const value = text && evaluateAmountExpression(text)
    if (value) onConfirm(value)
  }
  const lastRow = allowNegative ? [minus, n_0, dot] : [n_0, dot]
  return (
    <section className={styles.keypad} aria-label="数字键盘">
      {[n_1, n_2, n_3, del, n_4, n_5, n_6, confirm, n_7, n_8, n_9, ...lastRow].map((key) => (
        <Key
          key={key.name}
          type={key}
          className={key === confirm ? styles.tall : key === n_0 && !allowNegative ? styles.wide : undefined}
          onTap={() => press(key)}
          onHold={key === del ? () => change('') : undefined}
        />
      ))}
    </section>
  )
}
