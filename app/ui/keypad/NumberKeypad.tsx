import { useState } from 'react'
import { AmountCalculator, evaluateAmountExpression } from './amountCalculator'
import { CalculatorBtnType } from './CalculatorBtnType'
import { Key } from './Key'
import styles from './NumberKeypad.module.css'

export interface NumberKeypadProps {
  initialText?: string | undefined
  /** Shows a minus key. */
  allowNegative?: boolean | undefined
  /** The first digit replaces a full amount that was given. */
  calculatorOption?: boolean | undefined
  /** The text shows in a field of the keypad's owner. */
  onChange?(text: string): void
  /** Given the value, such as "12.50". */
  onConfirm(value: string): void
}

const { n_0, n_1, n_2, n_3, n_4, n_5, n_6, n_7, n_8, n_9, del, minus, dot, confirm } = CalculatorBtnType

export function NumberKeypad({
  initialText = '',
  allowNegative = false,
  calculatorOption = false,
  onChange,
  onConfirm,
}: NumberKeypadProps) {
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
