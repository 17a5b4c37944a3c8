let arrived = 0

/** Told of each new connection. */
export function noteArrival(): void {
  arrived += 1
}

/** For each ms that work has taken. An empty one takes a hundredth of that. */
const roundsForFiles = 2

/**
 * The event loop takes in one new connection in each of its rounds, and one call begins. Were there a long piece of work in
 * each, hundreds of them would keep everybody waiting who comes next. So all that have come are let in before work goes on,
 * for as long as it has taken since this was called. Files that are read, written or sent need a round for each step, too:
 * the longer work has taken the more of them pass before it goes on.
 */
export function afterArrivals(goOn: () => void): void {
  const begin = performance.now()
  let [end, rounds] = [0, 0]
  const look = (before: number) =>
    setImmediate(() => {
      const now = performance.now()
      if (!end) [end, rounds] = [now + now - begin, (now - begin) * roundsForFiles]
      rounds -= 1
      if (now >= end || (rounds < 0 && arrived === before)) goOn()
      else look(arrived)
    })
  look(arrived)
}

export const nextRound = () => new Promise<void>(afterArrivals)
