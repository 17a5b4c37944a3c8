import { getStoreValue, setStoreValue } from '../../core/StoreBox'
import { appConfigBox } from '../../core/stores'
import type { ChannelMethods } from '../bridge'
import { PanelSetting } from '../PanelSetting'
import type { PanelConnection } from '../panelChannel'
import { appUseDuration } from './lifecycle'

export const refuseConsent = new PanelSetting('refuseConsent', false)
export const refuseClipboard = new PanelSetting('refuseClipboard', false)

/** The base of the phone's own side: consent, readiness and time of use. */
export const baseChannel: ChannelMethods = {
  /** Stores the consent; the app never writes it itself. */
  agreePrivacy() {
    if (refuseConsent.value) return false
    setStoreValue(true, 'privacy_agree', appConfigBox())
    return getStoreValue(false, 'privacy_agree', appConfigBox())
  },
  initOK() {},
  /** ms */
  app_use_duration: appUseDuration,
  'permission:autostart:open': () => openPhonePage('自启动管理'),
  'permission:systemSetting': () => openPhonePage('电池与权限'),
}

async function openPhonePage(title: string): Promise<boolean> {
  ;(await import('./otherApps')).openOtherApp(title, '啾朵口袋')
  return true
}

/** What only a phone has: shown in the panel instead. */
export function deviceChannel(panel: PanelConnection): ChannelMethods {
  const show = (message: string) => panel.tell({ time: Date.now(), tag: 'phone', message, level: 800 })
  return {
    haptic: (kind: string) => {
      navigator.vibrate?.(10)
      show(`haptic tick: ${kind}`)
    },
    systemBars: (style: string) => show(`system bars: ${style}`),
    orientations: (allowed: string[]) => show(`orientations: ${allowed.join(', ')}`),
  }
}

export const clipboardChannel: ChannelMethods = {
  async copy(text: string) {
    await clipboard().writeText(text)
  },
  read: () => clipboard().readText(),
}

function clipboard(): Clipboard {
  if (refuseClipboard.value) throw new Error('the clipboard is refused in the host panel')
  // A browser gives it only to the window in use, which may be a web page inside the app.
  window.focus()
  return navigator.clipboard
}
