/**
 * Under each key the newest value counts. Once it ends, the one before it counts again: a page that was opened a second
 * time mustn't leave the first one deaf.
 */
export class NewestByKey<Value> {
  private readonly values = new Map<string, { value: Value }[]>()

  /** The returned function ends this very one, also when the same value was added twice. */
  add(key: string, value: Value): () => void {
    const added = { value }
    this.values.set(key, [...(this.values.get(key) ?? []), added])
    return () => {
      const others = this.values.get(key)?.filter((other) => other !== added)
      if (others?.length) this.values.set(key, others)
      else this.values.delete(key)
    }
  }

  get(key: string): Value | undefined {
    return this.values.get(key)?.at(-1)?.value
  }

  /** Those that count now. */
  entries(): [key: string, value: Value][] {
    return [...this.values.keys()].map((key) => [key, this.get(key) as Value])
  }
}
