import { showKeyboard } from '../../browser/keyboard'
import { background } from '../../browser/lifecycle'
import { offline } from '../../network'
import { Switch } from '../controls'
import { panel } from '../panel'

/** What is needed to try the app. */
export function PhoneSection() {
  return (
    <section>
      <p>
        <button type="button" onClick={() => panel.send({ type: 'systemBack' })}>
          Back key
        </button>
        <button type="button" onClick={() => panel.send({ type: 'openHomeScreen' })}>
          Show the home screen
        </button>
      </p>
      <Switch setting={background} label="App in the background" />
      <Switch setting={offline} label="No connection" />
      <Switch setting={showKeyboard} label="An on-screen keyboard of 300 points" />
    </section>
  )
}
