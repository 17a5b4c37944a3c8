import { expect, test, vi } from 'vitest'
import { Shares } from './Shares'

test('where it runs out whoever holds most gives up the largest share, and not who comes next', () => {
  const shares = new Shares({ each: 5, all: 8 })
  const givenUp: string[] = []
  const hold = (owner: string, size: number) => {
    const share = shares.begin(owner, () => givenUp.push(`${owner} ${size}`))
    share.grow(size)
    return share
  }
  hold('stranger', 1)
  const inUse = hold('stranger', 3)
  inUse.giveUp = null
  hold('stranger', 2)
  expect(givenUp).toEqual(['stranger 2'])

  hold('anna', 1).grow(2)
  expect(givenUp).toHaveLength(1)
  hold('ben', 2)
  expect(givenUp).toEqual(['stranger 2', 'stranger 1'])

  inUse.end()
  hold('ben', 3)
  expect(givenUp).toHaveLength(2)
})

test('somebody with little is not the one to go because nobody else can', () => {
  const shares = new Shares({ each: 5, all: 8 })
  for (const owner of ['one', 'other']) shares.begin(owner).grow(4)
  const giveUp = vi.fn()
  shares.begin('anna', giveUp).grow(1)
  expect(giveUp).not.toHaveBeenCalled()
})

test('of many who hold the same the first one goes, and not who comes with a little more', () => {
  const shares = new Shares({ each: 50, all: 100 })
  const givenUp: string[] = []
  for (let count = 0; count < 10; count += 1)
    shares.begin(`${count}`, () => givenUp.push(`${count}`)).grow(10)
  shares.begin('anna', () => givenUp.push('anna')).grow(10.2)
  expect(givenUp).toEqual(['0'])
})
