import process from 'node:process'
import { Worker } from 'node:worker_threads'

const megabyte = 1024 * 1024

/** Looks beside the work, which may take all memory of the machine in one go. */
const endAbove = (most: number) =>
  new Worker(
    `setInterval(() => {
      if (process.memoryUsage.rss() > ${most}) process.kill(process.pid, 'SIGKILL')
    }, 50)`,
    { eval: true, execArgv: [] },
  ).unref()

/** The other end of a `HelperProcess`: says that it is ready, answers each message by one, and ends with whoever asks. */
export function answerQuestions<Question, Answer>(answer: (question: Question) => Answer | Promise<Answer>) {
  const [, , memory] = process.argv
  if (memory) endAbove(Number(memory) * megabyte)
  process.on('disconnect', () => process.exit())
  process.on('message', async (question: Question) => {
    // Nobody may be there any more: then the answer isn't worth an error.
    process.send?.(await answer(question), undefined, undefined, () => {})
  })
  process.send?.('ready')
}
