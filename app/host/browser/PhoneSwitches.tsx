import type { ReactNode } from 'react'
import styles from './PhoneSwitches.module.css'

/** Rows of the phone's settings. */
export const PhoneSwitches = ({ children }: { children: ReactNode }) => (
  <div className={styles.rows}>{children}</div>
)

export function PhoneSwitch({ name, isOn, onTurn }: { name: string; isOn: boolean; onTurn(): void }) {
  return (
    <label>
      {name}
      <input type="checkbox" role="switch" checked={isOn} aria-checked={isOn} onChange={onTurn} />
    </label>
  )
}
