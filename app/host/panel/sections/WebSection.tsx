import { installedSchemes } from '../../browser/urlLauncher'
import type { PanelSetting } from '../../PanelSetting'
import { endedProcesses, loadErrors, wordCloudEnd, wordCloudEnds } from '../../web/webViewSettings'
import { Choice, TextField } from '../controls'

const addOne = (setting: PanelSetting<number>) => () => {
  setting.value += 1
}

/** Web pages inside the app, and what opens outside it. */
export function WebSection() {
  return (
    <details>
      <summary>Web pages and links out of the app</summary>
      <TextField setting={installedSchemes} label="An app is installed for" />
      <p>
        <button type="button" onClick={addOne(endedProcesses)}>
          End the page's process
        </button>
        <button type="button" onClick={addOne(loadErrors)}>
          Load error
        </button>
      </p>
      <Choice
        setting={wordCloudEnd}
        label="The drawing of a word cloud ends"
        options={wordCloudEnds.map((end) => [end, end])}
      />
    </details>
  )
}
