import { expect, test } from 'vitest'
import { othersFirst, Turns } from '../../core/Turns'
import { pieceByPiece } from './pieceByPiece'

test('a file waits for a few pieces of long work, and not for one before each of its own', async () => {
  const pieces = 40
  const file = new ReadableStream<Uint8Array>({
    start(content) {
      for (let piece = 0; piece < pieces; piece += 1) content.enqueue(new Uint8Array(1))
      content.close()
    },
  })
  let works = 0
  let isSent = false
  const busy = new Turns({ waiting: 1 }).take('somebody', async () => {
    for (; !isSent; works += 1) {
      for (const begin = performance.now(); performance.now() - begin < 100; );
      await othersFirst()
    }
  })
  const sent = await new Response(pieceByPiece(file, 'elsewhere')).arrayBuffer()
  isSent = true
  await busy
  expect(sent.byteLength).toBe(pieces)
  expect(works).toBeLessThan(20)
})
