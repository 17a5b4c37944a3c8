/** A map that forgets whatever nobody has asked for longest, when it has too much. */
export class Latest<Value> {
  private readonly values = new Map<string, Value>()

  constructor(private readonly most = 10_000) {}

  get(key: string): Value | undefined {
    const value = this.values.get(key)
    return value === undefined ? undefined : this.set(key, value)
  }

  set(key: string, value: Value): Value {
    this.values.delete(key)
    this.values.set(key, value)
    const [oldest = ''] = this.values.keys()
    if (this.values.size > this.most) this.values.delete(oldest)
    return value
  }

  /** Under whatever keys. */
  forget(value: Value): void {
    for (const [key, one] of this.values) if (one === value) this.values.delete(key)
  }
}

/** Answers once for each text, as long as it is among the last ones: the same are looked at again and again. */
export function remembered<Answer>(answer: (text: string) => Answer, most = 1000): (text: string) => Answer {
  const answers = new Latest<{ answer: Answer }>(most)
  return (text) => (answers.get(text) ?? answers.set(text, { answer: answer(text) })).answer
}
