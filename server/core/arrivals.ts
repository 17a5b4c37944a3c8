let arrived = 0

/** Told of each new connection, and of each call that begins. */
export function noteArrival(): void {
  arrived += 1
}

/**
 * The event loop takes in one new connection in each of its rounds, and one call begins. Were there a long piece of work in
 * each, hundreds of them would keep everybody waiting who comes next. So all that have come are let in before work goes on,
 * for as long as it has taken since this was called.
 */
export function afterArrivals(goOn: () => void): void {
  const begin = performance.now()
  let end = 0
  const look = (before: number) =>
    setImmediate(() => {
      const now = performance.now()
      end ||= now + now - begin
      if (arrived === before || now >= end) goOn()
      else look(arrived)
    })
  look(arrived)
}

export const nextRound = () => new Promise<void>(afterArrivals)
