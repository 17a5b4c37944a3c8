import { ValueNotifier } from '../core/Observable'
import { single } from '../core/single'
import { host } from './bridge'

export interface OnScreenKeyboard {
  /** 0 while it is hidden, and always on a desktop. */
  height: number
  /** How much of the app lies under it: nothing where the browser makes the page smaller instead. */
  covers: number
}

export const keyboardChannelName = 'keyboard'

/** The phone's keyboard, as it comes and goes. */
export const onScreenKeyboard = single(() => {
  const keyboard = new ValueNotifier<OnScreenKeyboard>({ height: 0, covers: 0 })
  const take = (state: unknown) => {
    keyboard.value = state as OnScreenKeyboard
  }
  host.handle(keyboardChannelName, (_method, state) => take(state))
  void host.invoke(keyboardChannelName, 'watch')
  void host.invoke(keyboardChannelName, 'current').then(take)
  return keyboard
})
