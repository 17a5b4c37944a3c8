import { onTestFinished, vi } from 'vitest'

/** Whatever is open at once lies in windows that know of each other, as in a browser. */
export function openInWindows(): void {
  const held = new Set<string>()
  const request = async (name: string, _options: unknown, use: (lock: object | null) => unknown) => {
    if (held.has(name)) return use(null)
    held.add(name)
    await use({})
    held.delete(name)
  }
  vi.stubGlobal('navigator', { locks: { request } })
  onTestFinished(() => void vi.unstubAllGlobals())
}
