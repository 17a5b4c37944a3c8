/** Of calls that ask the same thing again and again: a late answer must not undo what a newer one has said. */
export class AnswerOrder {
  private asked = 0
  private newestTaken = 0

  /** When a call goes out. The returned function takes its answer: false when a newer one was taken. */
  ask(): () => boolean {
    this.asked += 1
    const number = this.asked
    return () => {
      if (number < this.newestTaken) return false
      this.newestTaken = number
      return true
    }
  }
}
