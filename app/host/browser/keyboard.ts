import { type ChannelMethods, host } from '../bridge'
import { keyboardChannelName, type OnScreenKeyboard } from '../onScreenKeyboard'
import { PanelSetting } from '../PanelSetting'

export const showKeyboard = new PanelSetting('showKeyboard', false)
const shownHeight = 300
/** What is lower is a bar of the browser. */
const lowest = 100

/** The keyboard's height is what the visible part of the page has lost against the tallest it was. */
export function keyboardChannel(): ChannelMethods {
  let tallest = window.innerHeight

  const current = (): OnScreenKeyboard => {
    if (showKeyboard.value) return { height: shownHeight, covers: shownHeight }
    const view = window.visualViewport
    const isTouched = matchMedia('(pointer: coarse)').matches
    if (!view || !isTouched) return { height: 0, covers: 0 }
    tallest = Math.max(tallest, window.innerHeight)
    const visible = view.height * view.scale
    return tallest - visible < lowest
      ? { height: 0, covers: 0 }
      : { height: tallest - visible, covers: Math.max(0, window.innerHeight - visible - view.offsetTop) }
  }

  return {
    current,
    watch() {
      const tell = () => void host.call(keyboardChannelName, 'changed', current())
      window.visualViewport?.addEventListener('resize', tell)
      window.visualViewport?.addEventListener('scroll', tell)
      showKeyboard.subscribe(tell)
    },
  }
}
