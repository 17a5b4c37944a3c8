import process from 'node:process'
import { Worker } from 'node:worker_threads'

const megabyte = 1024 * 1024

/**
 * Looks beside the work, which may take all memory of the machine in one go. Everybody would wait for seconds before Linux
 * ends something: it ends itself while some is left, and the largest one first.
 */
const endAbove = (most: number) =>
  new Worker(
    `const { freemem } = require('node:os')
    setInterval(() => {
      const taken = process.memoryUsage.rss()
      const isShort = process.platform === 'linux' && freemem() < taken / 5
      if (taken > ${most} || isShort) process.kill(process.pid, 'SIGKILL')
    }, 50)`,
    { eval: true, execArgv: [] },
  ).unref()

/** The other end of a `HelperProcess`: says that it is ready, answers each message by one, and ends with whoever asks. */
export function answerQuestions<Question, Answer>(answer: (question: Question) => Answer | Promise<Answer>) {
  const [, , memory] = process.argv
  endAbove(memory ? Number(memory) * megabyte : Number.POSITIVE_INFINITY)
  process.on('disconnect', () => process.exit())
  process.on('message', async (question: Question) => {
    // Nobody may be there any more: then the answer isn't worth an error.
    process.send?.(await answer(question), undefined, undefined, () => {})
  })
  process.send?.('ready')
}
