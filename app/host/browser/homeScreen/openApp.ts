import { hasExited } from '../../exitApp'
import { bringAppToFront } from '../lifecycle'
import { deliverLink, heldLink } from '../links'

/** By its icon, or with a link of a widget. False when the app wasn't running: it starts anew. */
export function openApp(link = ''): boolean {
  if (hasExited.value) {
    if (link) heldLink.value = link
    location.reload()
    return false
  }
  bringAppToFront()
  if (link) void deliverLink(link)
  return true
}
