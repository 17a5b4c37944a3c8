import { placedSetting, takesWidgets } from '../../browser/homeScreen/placedWidgets'
import { Switch } from '../controls'

/** What lies around the app's icon. */
export function HomeScreenSection() {
  return (
    <details>
      <summary>Home screen</summary>
      <p>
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
