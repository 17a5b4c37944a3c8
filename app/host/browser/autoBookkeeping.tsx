import { getStoreValue } from '../../core/StoreBox'
import { commonStore } from '../../core/stores'
import { useObservable } from '../../ui/useObservable'
import { autoSaveSwitch } from '../autoSave'
import type { ChannelMethods } from '../bridge'
import { isIphone } from '../device'
import { PanelSetting } from '../PanelSetting'
import { openHostPage } from './hostPage'
import { PhonePage } from './PhonePage'
import { PhoneSwitch, PhoneSwitches } from './PhoneSwitches'

/** With which an Android phone notes payments; "missing" on one that can't. */
export const accessibilityService = new PanelSetting<'on' | 'off' | 'missing'>('accessibilityService', 'off')

export const autoSaveChannel: ChannelMethods = {
  isAutoSaveAccessibilityOpen: () => accessibilityService.value === 'on',
  openAccessibility: () => void openHostPage(<AccessibilityPage />),
}

function AccessibilityPage() {
  const isOn = useObservable(accessibilityService) === 'on'
  return (
    <PhonePage label="系统设置" title="无障碍">
      <PhoneSwitches>
        <PhoneSwitch
          name="啾朵口袋"
          isOn={isOn}
          onTurn={() => {
            accessibilityService.value = isOn ? 'off' : 'on'
          }}
        />
      </PhoneSwitches>
      <p>这里模拟手机的系统设置。打开后，啾朵口袋可以识别支付成功的页面。</p>
    </PhonePage>
  )
}

/** Whether the shortcuts of an iPhone can call the app directly. */
export const appIntents = new PanelSetting<boolean>('appIntents', true)
/** The app's shortcut on an iPhone. */
export const hasShortcut = new PanelSetting<boolean>('hasShortcut', false)

export const appIntentsChannel: ChannelMethods = {
  isAppIntentsSupported: () => appIntents.value,
  refreshAppIntents: () => appIntents.value,
}

export const openShortcuts = () => void openHostPage(<ShortcutsPage />)

function ShortcutsPage() {
  const isAdded = useObservable(hasShortcut)
  return (
    <PhonePage label="快捷指令" title="快捷指令">
      <PhoneSwitches>
        <PhoneSwitch
          name="啾朵口袋 自动记账"
          isOn={isAdded}
          onTurn={() => {
            hasShortcut.value = !isAdded
          }}
        />
      </PhoneSwitches>
      <p>这里模拟手机的快捷指令。打开即添加。</p>
    </PhonePage>
  )
}

/** Whether this phone tells the app of a payment. */
export function isPaymentNoted(): boolean {
  if (isIphone()) return hasShortcut.value
  return accessibilityService.value === 'on' && getStoreValue(false, autoSaveSwitch, commonStore())
}
