/** What a page can be drawn from: `getSnapshot` gives another value after each change. */
export interface Source<Snapshot = unknown> {
  /** Told of a change at once: a text field that hears late breaks Chinese input. */
  subscribe(onChange: () => void): () => void
  getSnapshot(): Snapshot
}

/** What a view model watches and, by closing it, silences. */
export interface ObservableSource extends Source {
  /** Told in a later turn of the event loop, once per change. */
  listen(handler: () => void): () => void
  close(): void
}

/** Listeners that are told at once. */
export class Listeners {
  private readonly all = new Set<() => void>()

  readonly subscribe = (listener: () => void): (() => void) => {
    // A fresh function each time, so that one listener added twice is told twice and removed one by one.
    const entry = () => listener()
    this.all.add(entry)
    return () => this.all.delete(entry)
  }

  readonly notify = (): void => {
    for (const listener of [...this.all]) listener()
  }

  readonly clear = (): void => this.all.clear()
}

/** Posts its changes until it is closed, and never again after that. */
export abstract class ChangeSource<Change> implements ObservableSource {
  private readonly listeners = new Listeners()
  private readonly streams = new Set<(change: Change) => void>()
  protected closed = false

  readonly subscribe = this.listeners.subscribe
  abstract readonly getSnapshot: () => unknown

  listen(handler: (change: Change) => void): () => void {
    const stream = (change: Change) => queueMicrotask(() => this.streams.has(stream) && handler(change))
    this.streams.add(stream)
    return () => this.streams.delete(stream)
  }

  close(): void {
    this.closed = true
  }

  protected post(change: Change): void {
    if (this.closed) return
    for (const stream of this.streams) stream(change)
    this.listeners.notify()
  }
}

const emptyValue =
  '获取值为空，可以通过 Observable.hasValue 判断是否有值, 或确保已经有值在获取, 或者使用 Observable.valueOrNull 代替获取值'

/** One value of a view model. Once closed it ignores assignments, and with them every late reply. */
export class Observable<Value> extends ChangeSource<Value> {
  constructor(private current: Value) {
    super()
  }

  /** Throws while the value is null. */
  get value(): NonNullable<Value> {
    if (this.current === null || this.current === undefined) throw new Error(emptyValue)
    return this.current
  }

  set value(value: Value) {
    if (this.closed) return
    this.current = value
    this.post(value)
  }

  get valueOrNull(): Value {
    return this.current
  }

  get hasValue(): boolean {
    return this.current !== null && this.current !== undefined
  }

  readonly getSnapshot = (): Value => this.current
}

/** A value whose listeners run only when it really changes. */
export class ValueNotifier<Value> {
  private readonly listeners = new Listeners()

  constructor(private current: Value) {}

  get value(): Value {
    return this.current
  }

  set value(value: Value) {
    if (value === this.current) return
    this.current = value
    this.listeners.notify()
  }

  readonly subscribe = this.listeners.subscribe
  readonly getSnapshot = (): Value => this.current
}
