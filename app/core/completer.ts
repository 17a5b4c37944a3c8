/** A promise that is completed from outside. Completing it again does nothing. */
export interface Completer<Value> {
  readonly promise: Promise<Value>
  complete(value: Value): void
}

export function completer<Value = void>(): Completer<Value> {
  let complete: (value: Value) => void = () => {}
  const promise = new Promise<Value>((done) => {
    complete = done
  })
  return { promise, complete }
}
