import { useRef } from 'react'
import { lightHaptic } from '../../host/device'
import { classes } from '../classes'
import deleteIcon from '../icons/delete-key.svg'
import styles from './AmountKeypad.module.css'
import { CalculatorBtnType } from './CalculatorBtnType'

const { n_0, n_1, n_2, n_3, n_4, n_5, n_6, n_7, n_8, n_9, del, plus, minus, dot, save } = CalculatorBtnType
const longPress = 500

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

interface KeyProps {
  type: CalculatorBtnType
  onTap(): void
  onHold: (() => void) | undefined
}

function Key({ type, onTap, onHold }: KeyProps) {
  const timer = useRef<ReturnType<typeof setTimeout> | undefined>(undefined)
  const wasHeld = useRef(false)
  const press = () => {
    wasHeld.current = false
    if (!onHold) return
    timer.current = setTimeout(() => {
      wasHeld.current = true
      onHold()
      lightHaptic()
    }, longPress)
  }
  const release = () => clearTimeout(timer.current)
  const tap = () => {
    if (wasHeld.current) return
    onTap()
    lightHaptic()
  }
  const isWord = type.text.length > 1
  return (
    <button
      type="button"
      className={classes(styles.key, isWord && styles.word, type === save && styles.save)}
      aria-label={type === del ? '删除' : type.text}
      onPointerDown={press}
      onPointerUp={release}
      onPointerLeave={release}
      onClick={tap}
    >
      {type === del ? <img src={deleteIcon} alt="" width={28} height={22} /> : type.text}
    </button>
  )
}
