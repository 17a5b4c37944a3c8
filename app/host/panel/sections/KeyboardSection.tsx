import { showKeyboard } from '../../browser/keyboard'
import { Switch } from '../controls'

export function KeyboardSection() {
  return (
    <section>
      <Switch setting={showKeyboard} label="An on-screen keyboard of 300 points" />
    </section>
  )
}
