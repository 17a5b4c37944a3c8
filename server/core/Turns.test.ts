/*
 * Checks who gets room in `Turns` and in which order work then begins, with a clock that moves
 * only when a test moves it. Most tests queue named pieces through `work`, end them one by one
 * with `endNext`, and compare `begun` with the expected order. Only `performance` is faked, so
 * `setImmediate` still runs and `rounds` can let real rounds of the event loop pass. The later
 * tests use work that ends by itself or goes on until it is stopped.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { noteArrival } from './arrivals'
import { othersFirst, Turns } from './Turns'

let [anna, stranger] = [1, 2]
beforeEach(() => {
  // On a busy machine each piece takes long, which would change whose turn it is, and when it comes.
  vi.useFakeTimers({ toFake: ['performance'] })
  // What somebody has had in one test would count in the next.
  anna += 100
  stranger += 100
})
afterEach(() => vi.useRealTimers())

/** Notes what begins, and ends it when told. */
function work() {
  const begun: string[] = []
  const ends: (() => void)[] = []
  const piece = (name: string) => () => {
    begun.push(name)
    // Far below the 10 ms that `Turns` takes as a unit, so such pieces leave people equal and the
    // number of their last turn decides.
    vi.advanceTimersByTime(0.1)
    return new Promise<void>((end) => ends.push(end))
  }
  // The rounds before let a piece begin and leave its end here; those after let the freed room go
  // to the next one, which then begins.
  const endNext = async () => {
    await rounds()
    ends.shift()?.()
    await rounds()
  }
  return { begun, piece, endNext }
}

async function rounds(count = 4) {
  for (let round = 0; round < count; round += 1) await new Promise(setImmediate)
}

test('whoever comes next waits for one piece of work, not for all that somebody else has asked for', async () => {
  const turns = new Turns({ all: 1, waiting: 3 })
  const { begun, piece, endNext } = work()
  for (const name of ['a', 'b', 'c', 'd']) void turns.take(stranger, piece(name))
  // 'a' has the room and three wait, which is the limit. The refusal concerns this person alone:
  // anna may still queue.
  await expect(turns.take(stranger, piece('too much'))).rejects.toMatchObject({ code: 503 })
  for (const name of ['1', '2']) void turns.take(anna, piece(name))
  for (let count = 0; count < 6; count += 1) await endNext()
  // After 'a' the stranger's last turn is number 1 and anna's 0, so '1' begins. Then hers is 2 and
  // 'b' comes first, and so on until she has nothing left.
  expect(begun).toEqual(['a', '1', 'b', '2', 'c', 'd'])
})

test('where there is room for few, whoever has held it long comes after others', async () => {
  const turns = new Turns({ all: 1, waiting: 3 })
  const { begun, piece, endNext } = work()
  void turns.take(stranger, piece('a'))
  for (const name of ['b', 'c']) void turns.take(stranger, piece(name))
  for (const name of ['1', '2', '3']) void turns.take(anna, piece(name))
  // The room was given to 'a' within `take`, before its work began, so these 50 ms are charged to
  // it. That makes 5 units against 0 for anna, whose three pieces add up to 0.3 ms.
  vi.advanceTimersByTime(50)
  for (let count = 0; count < 6; count += 1) await endNext()
  expect(begun).toEqual(['a', '1', '2', '3', 'b', 'c'])
})

test('whoever has had much comes after others also when a round of many has taken minutes', async () => {
  const turns = new Turns({ all: 1, waiting: 3 })
  const { begun, piece, endNext } = work()
  const [beth, ...strangers] = [21, 22, 23, 24]
  for (const person of strangers) void turns.take(person, piece('long'))
  for (const _ of strangers) {
    await rounds()
    vi.advanceTimersByTime(60_000)
    await endNext()
  }
  void turns.take(beth, piece('short'))
  vi.advanceTimersByTime(1000)
  await endNext()
  // Half is forgotten in ten minutes, so beth's second is still about 0.93 s, and the three others
  // keep about 49, 52 and 56 s of their minute.
  vi.advanceTimersByTime(60_000)
  for (const person of [25, ...strangers]) void turns.take(person, piece(`${person}`))
  void turns.take(beth, piece('beth'))
  for (let count = 0; count < 5; count += 1) await endNext()
  // 25 finds the room empty and gets it at once. Beth asked last but has had least of those who
  // wait; the others follow by what is left of theirs.
  expect(begun.slice(4)).toEqual(['25', 'beth', '22', '23', '24'])
})

test('whoever comes from elsewhere waits for no more than one of all whom a stranger has signed in', async () => {
  const turns = new Turns({ all: 1, waiting: 3 })
  const { begun, piece, endNext } = work()
  // Networks of one customer.
  for (const person of [11, 12, 13])
    void turns.take(person, piece(`${person}`), { network: `2001:db8:1:${person}::/64` })
  // The three must count as one network: its last turn is then number 1 and this one's 0. Were
  // they separate, 12 would be equal to anna and come first for having asked earlier.
  void turns.take(anna, piece('anna'), { network: 'another' })
  for (let count = 0; count < 3; count += 1) await endNext()
  expect(begun).toEqual(['11', 'anna', '12', '13'])
})

test('where there is room for all, each person has only so much going on', async () => {
  const turns = new Turns({ each: 2, waiting: 3 })
  const { begun, piece, endNext } = work()
  for (const name of ['a', 'b', 'c', 'd']) void turns.take(stranger, piece(name))
  void turns.take(anna, piece('1'))
  await rounds()
  // 'a', 'b' and '1' all have room at once, since nothing limits all together. That '1' still
  // begins before 'b' is decided in the rounds, not by `Turns`.
  expect(begun).toEqual(['a', '1', 'b'])
  for (let count = 0; count < 5; count += 1) await endNext()
  expect(begun.slice(3)).toEqual(['c', 'd'])
})

test('before more work begins all new connections come in, of which each round takes one', async () => {
  const turns = new Turns({ waiting: 3 })
  const begun: string[] = []
  const piece = (name: string) => async () => {
    begun.push(name)
    vi.advanceTimersByTime(100)
  }
  void turns.take(stranger, piece('a'))
  void turns.take(anna, piece('b'))
  // An arrival before each round holds 'b' back for all 300; the quiet rounds afterwards let it
  // begin.
  for (let connections = 0; connections < 300; connections += 1) {
    noteArrival()
    await rounds(1)
  }
  expect(begun).toEqual(['a'])
  await rounds()
  expect(begun).toEqual(['a', 'b'])
})

test('long work lets others in between, whoever has had least first, and ends when its caller has gone', async () => {
  const turns = new Turns({ waiting: 3 })
  const pieces: string[] = []
  const long = (name: string) => async () => {
    // Has no end of its own: only `othersFirst` stops it, by throwing once the signal is aborted.
    for (let piece = 1; ; piece += 1) {
      vi.advanceTimersByTime(15)
      pieces.push(name + piece)
      await othersFirst()
    }
  }
  const leaving = new AbortController()
  const { signal } = leaving
  const ends = ['a', 'b'].map((name) => turns.take(name, long(name), { network: 'one', signal }))
  await rounds(1)
  await turns.take('carl', async () => void pieces.push('carl'))
  leaving.abort()
  expect((await Promise.allSettled(ends)).map(({ status }) => status)).toEqual(['rejected', 'rejected'])
  // At most three pieces come before carl, though 'a' and 'b' would go on for ever.
  expect(pieces.indexOf('carl')).toBeLessThan(4)
  expect(pieces.length).toBeLessThan(6)
})

test('whoever saves bill after bill comes before what many others have read from a slow disk', async () => {
  const turns = new Turns({ waiting: 3 })
  let [isOver, read, most] = [false, 0, 0]
  const others = Array.from({ length: 20 }, async (_, index) => {
    const from = { kind: 'list', network: `other ${index}` }
    const list = async () => {
      // Hardly with the processor.
      vi.advanceTimersByTime(26)
      read += 1
    }
    while (!isOver) await turns.take(`other ${index}`, list, from)
  })
  const save = async () => void vi.advanceTimersByTime(12)
  for (let saved = 0; saved < 60; saved += 1) {
    // Counts anew for each save, so `read` is how many lists came between asking for it and its
    // end.
    read = 0
    await turns.take(anna, save, { kind: 'save', network: 'home' })
    // The first 41 saves only let the order learn what each kind takes and what each person has
    // had; the last 19 count.
    if (saved > 40) most = Math.max(most, read)
  }
  // Must come before the wait below, as the others ask again until they see it.
  isOver = true
  await Promise.all(others)
  expect(most).toBeLessThan(5)
})
