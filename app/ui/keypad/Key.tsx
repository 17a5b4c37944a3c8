import { useRef } from 'react'
import { lightHaptic } from '../../host/device'
import { classes } from '../classes'
import deleteIcon from '../icons/delete-key.svg'
import { CalculatorBtnType } from './CalculatorBtnType'
import styles from './Key.module.css'

const longPress = 500

interface Props {
  type: CalculatorBtnType
  onTap(): void
  onHold?: (() => void) | undefined
  className?: string | undefined
}

/** A key of a keypad. It ticks when it is tapped, and when it is held. */
export function Key({ type, onTap, onHold, className }: Props) {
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
  const isMain = type === CalculatorBtnType.save || type === CalculatorBtnType.confirm
  return (
    <button
      type="button"
      className={classes(styles.key, isWord && styles.word, isMain && styles.main, className)}
      aria-label={type === CalculatorBtnType.del ? '删除' : type.text}
      onPointerDown={press}
      onPointerUp={release}
      onPointerLeave={release}
      onClick={tap}
    >
      {type === CalculatorBtnType.del ? <img src={deleteIcon} alt="" width={28} height={22} /> : type.text}
    </button>
  )
}
