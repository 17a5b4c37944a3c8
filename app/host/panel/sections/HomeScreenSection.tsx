import { placedSetting, takesWidgets } from '../../browser/homeScreen/placedWidgets'
import { Switch } from '../controls'
import { panel } from '../panel'

/** What lies around the app's icon. */
export function HomeScreenSection() {
  return (
    <details>
      <summary>Home screen</summary>
      <p>
        <button type="button" onClick={() => panel.send({ type: 'openHomeScreen' })}>
          Show the home screen
        </button>
        <button
          type="button"
          onClick={() => {
            placedSetting.value = '[]'
          }}
        >
          Take all widgets away
        </button>
      </p>
      <Switch setting={takesWidgets} label="Apps may place widgets" />
    </details>
  )
}
