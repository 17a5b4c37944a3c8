import { Duplex } from 'node:stream'
import { expect, test } from 'vitest'
import { Connections } from './Connections'

test('whoever opens ever more connections loses the first ones, and nobody else does', async () => {
  const connections = new Connections()
  const ended: string[] = []
  const open = (userId: number, name: string) => {
    const end = () => void ended.push(name)
    const socket = new Duplex()
    const sendNew = async () => {}
    return connections.add({ userId, tokenHash: '', socket, sendNew, fail: end, end, signOut: end })
  }
  const leave = [await open(1, 'anna')]
  for (let count = 1; count <= 32; count += 1) leave.push(await open(2, `stranger ${count}`))
  expect(ended).toEqual(['stranger 1', 'stranger 2'])
  for (const end of leave) end()
})
