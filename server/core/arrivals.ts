/** ms for which others may come in before work goes on. */
const longest = 50

let arrived = 0

/** Told of each new connection. */
export function noteArrival(): void {
  arrived += 1
}

/**
 * The event loop takes in one new connection in each of its rounds. Were there a long piece of work in each, hundreds of
 * connections would keep everybody waiting who comes over one more: all that have come are taken in before work goes on.
 */
export function afterArrivals(goOn: () => void): void {
  const begin = performance.now()
  const look = (before: number) =>
    setImmediate(() => {
      if (arrived === before || performance.now() > begin + longest) goOn()
      else look(arrived)
    })
  look(arrived)
}

export const nextRound = () => new Promise<void>(afterArrivals)
