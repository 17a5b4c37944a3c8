import { getLogger } from './log'
import { Observable } from './Observable'
import { getStoreValue, type StoreBox, setStoreValue } from './StoreBox'

/** A setting under one key that can be watched. Two objects of one key share its value, not their listeners. */
export class StoredSetting<Value extends string | boolean> {
  readonly observableValue: Observable<Value>

  constructor(
    private readonly box: StoreBox,
    private readonly key: string,
    defaultValue: Value,
  ) {
    this.observableValue = new Observable(getStoreValue<unknown>(defaultValue, key, box) as Value)
  }

  get value(): Value {
    return this.observableValue.valueOrNull
  }

  /** What was written stays written, also when a listener fails. */
  writeStoredSetting(value: Value): void {
    setStoreValue(value, this.key, this.box)
    try {
      this.observableValue.value = value
    } catch (error) {
      getLogger('AppLog').warning(`通知值变化错误:${error}--${error instanceof Error ? error.stack : ''}`)
    }
  }
}
