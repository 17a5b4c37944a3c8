/** Of calls that ask the same thing again and again: a late answer must not undo what a newer one has said. */
export class AnswerOrder {
  private asked = 0
  private taken = 0

  get hasAnswer(): boolean {
    return this.taken > 0
  }

  /** When a call goes out. */
  ask() {
    this.asked += 1
    const number = this.asked
    return {
      /** The answer to a newer call was taken already. */
      isLate: () => number < this.taken,
      take: () => {
        this.taken = number
      },
    }
  }
}
