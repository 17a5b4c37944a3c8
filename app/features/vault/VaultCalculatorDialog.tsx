import { useState } from 'react'
import { cashSymbol } from '../../core/amounts'
import { AmountCalculator, evaluateAmountExpression } from '../../ui/keypad/amountCalculator'
import { CalculatorBtnType } from '../../ui/keypad/CalculatorBtnType'
import { Key } from '../../ui/keypad/Key'
import { dismissOverlay, showOverlay } from '../../ui/overlay'
import styles from './VaultCalculatorDialog.module.css'

const tag = 'vault_calculator_dialog'

const { n_0, n_1, n_2, n_3, n_4, n_5, n_6, n_7, n_8, n_9, del, clear, confirm, cancel, dot } =
  CalculatorBtnType
const keys = [n_1, n_2, n_3, del, n_4, n_5, n_6, clear, n_7, n_8, n_9, confirm, cancel, n_0, dot]

/** Gives yuan, which may be 0; nothing when it was put away. */
export function showVaultCalculatorDialog(title: string, initialText = ''): Promise<number | undefined> {
  return showOverlay<number>(<VaultCalculatorDialog title={title} initialText={initialText} />, {
    tag,
    align: 'bottom',
    keepSingle: true,
  })
}

function VaultCalculatorDialog({ title, initialText }: { title: string; initialText: string }) {
  const [calculator] = useState(() => new AmountCalculator(true))
  const [text, setText] = useState(initialText)
  const press = (key: CalculatorBtnType) => {
    if (key === cancel) dismissOverlay(tag)
    else if (key === confirm) dismissOverlay(tag, Number(evaluateAmountExpression(text)))
    else setText(calculator.type(text, key))
  }
  return (
    <section className={styles.dialog} aria-label={title}>
      <h2 className="medium14_333333">{title}</h2>
      <output className="dinproM21_333333">
        {cashSymbol}
        {text || '0.00'}
      </output>
      <div className={styles.keys}>
        {keys.map((key) => (
          <Key
            key={key.name}
            type={key}
            className={key === confirm ? styles.tall : key === cancel ? styles.cancel : undefined}
            onTap={() => press(key)}
            onHold={key === del ? () => setText('') : undefined}
          />
        ))}
      </div>
    </section>
  )
}
