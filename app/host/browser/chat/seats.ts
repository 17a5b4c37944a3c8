/** Over HTTP/1.1 a browser opens six connections to a server, for all its windows together. Some are left for calls. */
const seats = [1, 2, 3].map((number) => `chat connection ${number}`)

/**
 * Does that while this window has one of the seats, and nothing without one. `mayTake` lets it take another window's
 * where none is free; `onTaken` tells that one.
 */
export async function inSeat(mayTake: boolean, sit: () => Promise<void>, onTaken: () => void): Promise<void> {
  const locks = globalThis.navigator?.locks
  // Browsers have them over https and on their own machine.
  if (!locks) return sit()
  let sitting: Promise<void> | undefined
  const take = (seat: Lock | null) => {
    if (seat) sitting = sit()
    return sitting
  }
  try {
    for (const seat of seats) if (!sitting) await locks.request(seat, { ifAvailable: true }, take)
    const [any = ''] = seats.slice(Math.floor(Math.random() * seats.length))
    if (!sitting && mayTake) await locks.request(any, { steal: true }, take)
  } catch {
    onTaken()
    await sitting
  }
}
