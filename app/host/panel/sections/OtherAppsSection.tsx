import { makerPages } from '../../browser/otherApps'
import { chatApps, shareAnswer } from '../../browser/share'
import { MXShareResultCode } from '../../ShareManager'
import { Choice, Switch } from '../controls'

const answers = [
  ...MXShareResultCode.members.map(
    ({ name, position }) => [JSON.stringify({ code: position, msg: null }), name] as const,
  ),
  ['sent', 'an answer that nobody can read'] as const,
]

/** What else is on the phone, and what it answers. */
export function OtherAppsSection() {
  return (
    <details>
      <summary>Other apps</summary>
      {Object.values(chatApps).map(({ name, isInstalled }) => (
        <Switch key={name} setting={isInstalled} label={`${name} is installed`} />
      ))}
      <Choice setting={shareAnswer} label="Sharing ends with" options={answers} />
      {makerPages.map(({ method, name, exists }) => (
        <Switch key={method} setting={exists} label={`The phone has the page ${name} (${method})`} />
      ))}
    </details>
  )
}
