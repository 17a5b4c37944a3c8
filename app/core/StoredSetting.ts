import { getLogger } from './log'
import { Observable, ValueNotifier } from './Observable'
import { getStoreValue, type StoreBox, setStoreValue } from './StoreBox'

/** A setting under one key that can be watched. Two objects of one key share its value, not their listeners. */
export class StoredSetting<Value extends string | boolean> {
  /** Tells of every write. */
  readonly observableValue: Observable<Value>
  /** Tells only when the value differs. */
  readonly notifier: ValueNotifier<Value>

  constructor(
    private readonly box: StoreBox,
    private readonly key: string,
    private readonly defaultValue: Value,
  ) {
    this.observableValue = new Observable(this.readStoredSetting())
    this.notifier = new ValueNotifier(this.observableValue.valueOrNull)
  }

  /** What is stored now; another tab may have written it. */
  readStoredSetting(): Value {
    return getStoreValue<unknown>(this.defaultValue, this.key, this.box) as Value
  }

  get value(): Value {
    return this.observableValue.valueOrNull
  }

  /** What was written stays written, also when a listener fails. */
  writeStoredSetting(value: Value): void {
    setStoreValue(value, this.key, this.box)
    try {
      this.observableValue.value = value
      this.notifier.value = value
    } catch (error) {
      getLogger('AppLog').warning(`通知值变化错误:${error}--${error instanceof Error ? error.stack : ''}`)
    }
  }
}
