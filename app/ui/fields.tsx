import type { ReactNode } from 'react'
import { classes } from './classes'
import styles from './fields.module.css'
import edit from './icons/edit.svg'
import { TapGuard } from './TapGuard'

const pencil = <img src={edit} alt="" width={20} height={20} />

interface FieldProps {
  label: string
  /** Empty while nothing was entered. */
  value: ReactNode
  hint?: string
  /** A picture, or a unit. */
  trailing?: ReactNode
  onTap(): unknown
}

/** A value of a form that is entered in a dialog. */
export function FieldBox({ label, value, hint, trailing = pencil, onTap }: FieldProps) {
  return (
    <TapGuard className={styles.box} onTap={onTap}>
      <span className="unseen">{label} </span>
      <span className={classes(styles.value, value ? 'medium13_333333' : 'regular13_999999')}>
        {value || hint}
      </span>
      {trailing}
    </TapGuard>
  )
}

/** The same below its name. */
export function Field(props: FieldProps) {
  return (
    <div className={styles.field}>
      <span className="medium14_333333">{props.label}</span>
      <FieldBox {...props} />
    </div>
  )
}

interface TextFieldProps {
  label: string
  value: string
  hint: string
  maxLength?: number
  /** While Chinese is composed the text holds letters that won't stay. */
  onType(text: string, isComposing: boolean): void
}

/** A value that is typed in its place. */
export function TextField({ label, value, hint, maxLength, onType }: TextFieldProps) {
  return (
    <label className={styles.field}>
      <span className="medium14_333333">{label}</span>
      <span className={styles.box}>
        <input
          className="medium13_333333"
          placeholder={hint}
          maxLength={maxLength}
          value={value}
          onChange={({ target, nativeEvent }) =>
            onType(target.value, (nativeEvent as InputEvent).isComposing)
          }
          onCompositionEnd={(event) => onType(event.currentTarget.value, false)}
        />
        {pencil}
      </span>
    </label>
  )
}
