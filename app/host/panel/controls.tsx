import { useObservable } from '../../ui/useObservable'
import type { PanelSetting } from '../PanelSetting'

export function Switch({ setting, label }: { setting: PanelSetting<boolean>; label: string }) {
  const isOn = useObservable(setting)
  return (
    <label>
      <input
        type="checkbox"
        checked={isOn}
        onChange={() => {
          setting.value = !isOn
        }}
      />
      {label}
    </label>
  )
}

interface ChoiceProps<Value extends string | number> {
  setting: PanelSetting<Value>
  label: string
  /** What each value is called. */
  options: readonly (readonly [Value, string])[]
}

/** One of several answers. */
export function Choice<Value extends string | number>({ setting, label, options }: ChoiceProps<Value>) {
  const chosen = useObservable(setting)
  return (
    <label>
      {label}
      <select
        value={options.findIndex(([value]) => value === chosen)}
        onChange={(event) => {
          const option = options[Number(event.target.value)]
          if (option) setting.value = option[0]
        }}
      >
        {options.map(([value, name], index) => (
          <option key={value} value={index}>
            {name}
          </option>
        ))}
      </select>
    </label>
  )
}

interface TextFieldProps {
  setting: PanelSetting<string>
  label: string
  /** What counts while nothing is typed. */
  placeholder?: string
}

export function TextField({ setting, label, placeholder }: TextFieldProps) {
  const text = useObservable(setting)
  return (
    <label>
      {label}
      <input
        value={text}
        placeholder={placeholder}
        onChange={(event) => {
          setting.value = event.target.value
        }}
      />
    </label>
  )
}
