import { Line } from '../../core/Line'

const waiting = new Line()

function letOneGo(): void {
  waiting.take()?.()
  if (waiting.length > 0) setImmediate(letOneGo)
}

/**
 * Of all files together one piece goes out in each round of the event loop, to one address after the other: a round takes
 * in only one new connection.
 */
function turnOfPiece(address: string): Promise<void> {
  return new Promise((go, fail) => {
    if (!waiting.add(address, go)) fail(new Error('too many files'))
    else if (waiting.length === 1) setImmediate(letOneGo)
  })
}

/** However many files are on their way, others needn't wait for a piece of each. */
export function pieceByPiece(file: ReadableStream<Uint8Array>, address: string): ReadableStream<Uint8Array> {
  const reader = file.getReader()
  return new ReadableStream(
    {
      async pull(controller) {
        await turnOfPiece(address)
        const { done, value } = await reader.read()
        if (done) controller.close()
        else controller.enqueue(value)
      },
      cancel: (reason) => reader.cancel(reason),
    },
    { highWaterMark: 0 },
  )
}
