import process from 'node:process'

/** The other end of a `HelperProcess`: says that it is ready, answers each message by one, and ends with whoever asks. */
export function answerQuestions<Question, Answer>(answer: (question: Question) => Answer | Promise<Answer>) {
  process.on('disconnect', () => process.exit())
  process.on('message', async (question: Question) => {
    // Nobody may be there any more: then the answer isn't worth an error.
    process.send?.(await answer(question), undefined, undefined, () => {})
  })
  process.send?.('ready')
}
