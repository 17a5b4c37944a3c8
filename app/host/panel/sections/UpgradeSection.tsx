import { downloadEnd, downloadEnds, downloadProblem } from '../../browser/upgrade'
import { Choice, TextField } from '../controls'

/** What the phone does with a new version of the app. */
export function UpgradeSection() {
  return (
    <details>
      <summary>New versions</summary>
      <Choice
        setting={downloadEnd}
        label="A downloaded version"
        options={downloadEnds.map((end) => [end, end])}
      />
      <TextField setting={downloadProblem} label="What a failure says" placeholder="nothing" />
    </details>
  )
}
