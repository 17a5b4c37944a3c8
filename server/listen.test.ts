import { connect } from 'node:net'
import { expect, test, vi } from 'vitest'
import { takePort } from './listen'

test('silent connections make room for each other, and none for a call', async () => {
  const server = (await takePort(0)).answer((_request, response) => void response.end('here'))
  const aConnection = () => connect(server.port, '127.0.0.1').on('error', () => {})
  const calling = aConnection()
  calling.write('GET / HTTP/1.1\r\nHost: here\r\n')
  const silent = Array.from({ length: 499 }, aConnection)
  await vi.waitFor(() => expect(silent.every(({ pending }) => !pending)).toBe(true))
  silent.push(aConnection())
  expect(await new Promise((end) => calling.on('close', end))).toBe(false)
  expect(silent.filter(({ destroyed }) => destroyed)).toEqual([])
  const answer = await fetch(`http://127.0.0.1:${server.port}`)
  expect(await answer.text()).toBe('here')
  for (const connection of silent) connection.destroy()
  await server.stop()
})

test('a WebSocket that stays open holds up no end', async () => {
  const port = await takePort(0)
  const asked = vi.fn()
  const server = port.answer(() => {}, asked)
  const asking = connect(server.port, '127.0.0.1').resume()
  asking.write('GET / HTTP/1.1\r\nHost: here\r\nConnection: Upgrade\r\nUpgrade: websocket\r\n\r\n')
  await vi.waitFor(() => expect(asked).toHaveBeenCalled())
  await server.stop()
})
