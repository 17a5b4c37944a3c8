import styles from './Sample.module.css'

interface Props<Value> {
  label: string
  value: Value
  onChange(value: Value): void
}

export function TextSetting({ label, value, onChange }: Props<string>) {
  return (
    <label className={styles.setting}>
      {label}
      <input value={value} onChange={(event) => onChange(event.target.value)} />
    </label>
  )
}

export function SwitchSetting({ label, value, onChange }: Props<boolean>) {
  return (
    <label className={styles.setting}>
      {label}
      <input type="checkbox" checked={value} onChange={(event) => onChange(event.target.checked)} />
    </label>
  )
}

export function ChoiceSetting<Value extends string>({
  label,
  value,
  onChange,
  options,
}: Props<NoInfer<Value>> & { options: readonly Value[] }) {
  return (
    <label className={styles.setting}>
      {label}
      <select
        value={value}
        onChange={(event) => onChange(options.find((option) => option === event.target.value) ?? value)}
      >
        {options.map((option) => (
          <option key={option}>{option}</option>
        ))}
      </select>
    </label>
  )
}

/** 0 to 1 */
export function RangeSetting({ label, value, onChange }: Props<number>) {
  return (
    <label className={styles.setting}>
      {label}
      <input
        type="range"
        min={0}
        max={1}
        step={0.01}
        value={value}
        onChange={(event) => onChange(Number(event.target.value))}
      />
    </label>
  )
}
