import { advertisingIds, deviceFacts } from '../../browser/deviceInfo'
import { Choice, TextField } from '../controls'

export function DeviceSection() {
  return (
    <details>
      <summary>What the phone is</summary>
      <p>Empty is what the browser says. A change stands in the next call.</p>
      {Object.entries(deviceFacts).map(([name, setting]) => (
        <TextField key={name} setting={setting} label={name} />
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
      <p>There is no IMEI in a browser: the app is answered with none.</p>
    </details>
  )
}
