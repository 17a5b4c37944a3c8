import type { AnimationItem } from 'lottie-web'

/** Player and drawings come when one is first shown. */
const animations = {
  coin: () => import('./animations/coin_dialog.json'),
  redPacket: () => import('./animations/red_packet_dialog.json'),
  readingScreenshots: () => import('./animations/multiple_bill_analysis_doing.json'),
  iosShortcut: () => import('./animations/auto_record_ios_shortcut.json'),
}
export type AnimationName = keyof typeof animations

interface Options {
  /** How often it plays; -1 is without end. */
  repeat?: number
  autoplay?: boolean
}

/** Draws an animation into an element that may be gone by the time it comes. */
export async function playAnimation(
  name: AnimationName,
  stage: () => HTMLElement | null,
  { repeat = 1, autoplay = true }: Options = {},
): Promise<AnimationItem | null> {
  const [{ default: player }, { default: drawing }] = await Promise.all([
    import('lottie-web/build/player/lottie_light'),
    animations[name](),
  ])
  const container = stage()
  if (!container) return null
  return player.loadAnimation({
    container,
    // The player counts what comes after the first time.
    loop: repeat < 0 || repeat - 1,
    autoplay,
    // It writes into what it is given.
    animationData: structuredClone(drawing),
  })
}
