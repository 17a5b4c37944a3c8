import { isInstalled } from '../../installed/installApp'
import { Switch } from '../controls'

export function InstalledAppSection() {
  return (
    <section>
      <Switch
        setting={isInstalled}
        label="The app is installed: the built app starts without the server (from its next start)"
      />
    </section>
  )
}
