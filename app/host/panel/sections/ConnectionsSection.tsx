import { isInstalled } from '../../installed/installApp'
import { Switch } from '../controls'

export function ConnectionsSection() {
  return (
    <details>
      <summary>Installation and connections</summary>
      <Switch setting={isInstalled} label="The app is installed: the next starts work without the server" />
      <p>Nobody answers for: web-view proxy, own host resolver, advertising platforms, IMEI.</p>
    </details>
  )
}
