/**
 * What only one window of the phone may have at a time: the first that asks, until it lets go by the returned function,
 * or ends. Null for the others. Windows that can't know of each other each get it.
 */
export function claimForWindow(name: string): Promise<(() => void) | null> {
  // A page that came from elsewhere without encryption has none.
  const locks = globalThis.navigator?.locks as LockManager | undefined
  if (!locks) return Promise.resolve(() => {})
  return new Promise((claimed) => {
    void locks.request(name, { ifAvailable: true }, (lock) => {
      if (lock) return new Promise<void>(claimed)
      claimed(null)
    })
  })
}
