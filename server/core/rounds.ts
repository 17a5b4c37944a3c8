import { afterArrivals } from './arrivals'
import { type Asking, TurnOrder } from './TurnOrder'

export interface Waiting extends Asking {
  goOn(): void
}

const order = new TurnOrder<Waiting>()
let isTaken = false

/**
 * In each round of the event loop one thing begins or goes on, of all that people ask for, so that what others have sent
 * meanwhile is known by then. However much one of them wants, everybody else waits for one piece of it.
 */
export function inRound(asking: Waiting): void {
  order.add(asking)
  next()
}

function next(): void {
  if (isTaken) return
  const turn = order.take()
  if (!turn) return
  isTaken = true
  const begin = performance.now()
  const spent = stopwatch()
  let time = 0
  // Behind all that follows from it without a pause.
  queueMicrotask(() =>
    process.nextTick(() => {
      time = spent()
    }),
  )
  afterArrivals(() => {
    turn.charge(time, performance.now() - begin)
    isTaken = false
    next()
  })
  turn.one.goOn()
}

/** ms: one that has waited for the disk for long makes nobody's next ones long work. */
const mostWaited = 20

/**
 * ms of the event loop, and not what the threads beside it have used. While it had no processor half of the time counts: other
 * programs may have had that, but it may also have waited for the disk.
 */
function stopwatch(): () => number {
  const [begin, before] = [performance.now(), process.cpuUsage()]
  return () => {
    const { user, system } = process.cpuUsage(before)
    const passed = performance.now() - begin
    return Math.max(Math.min(passed / 2, mostWaited), Math.min(passed, (user + system) / 1000))
  }
}
