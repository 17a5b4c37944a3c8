import { advertisingIds, deviceFacts } from '../../browser/deviceInfo'
import { deviceInfoMap } from '../../device'
import { Choice, TextField } from '../controls'

export function DeviceSection() {
  const told = deviceInfoMap()
  return (
    <details>
      <summary>What the phone is</summary>
      <p>What the browser says, unless something is typed. A change stands in the next call.</p>
      {Object.entries(deviceFacts).map(([name, setting]) => (
        <TextField key={name} setting={setting} label={name} placeholder={String(told[name] ?? '')} />
      ))}
      <Choice
        setting={advertisingIds}
        label="Advertising ids"
        options={[
          ['come', 'come'],
          ['never', 'never come'],
          ['fail', 'the call for them fails'],
        ]}
      />
    </details>
  )
}
