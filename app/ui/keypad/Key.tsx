import { type PointerEvent, useRef } from 'react'
import { lightHaptic } from '../../host/device'
import { classes } from '../classes'
import deleteIcon from '../icons/delete-key.svg'
import { secondTaps } from '../secondTaps'
import { takeTouch } from '../takeTouch'
import { endsInput } from './amountCalculator'
import { CalculatorBtnType } from './CalculatorBtnType'
import styles from './Key.module.css'
import { useKeyboardKey } from './useKeyboardKey'

const longPress = 500

interface Props {
  type: CalculatorBtnType
  onTap(): void
  onHold?: (() => void) | undefined
  className?: string | undefined
}

/**
 * A key of a keypad. It ticks when it is tapped, and when it is held for something else. Each finger counts for itself: whoever types
 * fast with two thumbs presses the next key before the last one is up, and a browser makes no click of that.
 */
export function Key({ type, onTap, onHold, className }: Props) {
  const button = useKeyboardKey(type)
  const timer = useRef<ReturnType<typeof setTimeout> | undefined>(undefined)
  const isPressed = useRef(false)
  const act = (action: () => void) => {
    action()
    lightHaptic()
  }
  const press = (event: PointerEvent) => {
    if (event.button !== 0) return
    isPressed.current = true
    // A finger that slides off the key leaves it.
    event.currentTarget.releasePointerCapture(event.pointerId)
    // Any other key counts when it is let go, however late: not all hands are quick.
    if (!onHold) return
    timer.current = setTimeout(() => {
      isPressed.current = false
      act(onHold)
    }, longPress)
  }
  const leave = () => {
    isPressed.current = false
    clearTimeout(timer.current)
  }
  const release = () => {
    // The last key closes the keypad, and what lies below it would get the click.
    takeTouch()
    const isMeant = !endsInput(type) || !secondTaps().isUnderWay
    if (isPressed.current && isMeant) act(onTap)
    leave()
  }
  const isWord = type.text.length > 1
  const isMain = type === CalculatorBtnType.save || type === CalculatorBtnType.confirm
  return (
    <button
      ref={button}
      type="button"
      className={classes(styles.key, isWord && styles.word, isMain && styles.main, className)}
      aria-label={type === CalculatorBtnType.del ? '删除' : type.text}
      onPointerDown={press}
      onPointerUp={release}
      onPointerLeave={leave}
      onPointerCancel={leave}
      onClick={(event) => event.detail === 0 && act(onTap)}
    >
      {type === CalculatorBtnType.del ? <img src={deleteIcon} alt="" width={28} height={22} /> : type.text}
    </button>
  )
}
