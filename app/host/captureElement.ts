import { host } from './bridge'

export const captureChannelName = 'capture'

/** A part of the screen as a PNG, also what is scrolled out of sight; none when the phone can't make it. */
export function captureElement(element: HTMLElement | null): Promise<Blob | null> {
  if (!element) return Promise.resolve(null)
  return host.invoke<Blob | null>(captureChannelName, 'png', element).catch(() => null)
}
