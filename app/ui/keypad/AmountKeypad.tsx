import styles from './AmountKeypad.module.css'
import { CalculatorBtnType } from './CalculatorBtnType'
import { Key } from './Key'

const { n_0, n_1, n_2, n_3, n_4, n_5, n_6, n_7, n_8, n_9, del, plus, minus, dot, save } = CalculatorBtnType

interface Props {
  /** At the start of the last row. */
  functionKey: CalculatorBtnType
  onKey(key: CalculatorBtnType): void
  /** The delete key was held: everything goes. */
  onDeleteHold(): void
}

export function AmountKeypad({ functionKey, onKey, onDeleteHold }: Props) {
  const keys = [n_1, n_2, n_3, del, n_4, n_5, n_6, plus, n_7, n_8, n_9, minus, functionKey, n_0, dot, save]
  return (
    <div className={styles.keypad}>
      {keys.map((key) => (
        <Key
          key={key.name}
          type={key}
          onTap={() => onKey(key)}
          onHold={key === del ? onDeleteHold : undefined}
        />
      ))}
    </div>
  )
}
