import { Listeners, type Source } from '../core/Observable'
import { getStoreValue, StoreBox, setStoreValue } from '../core/StoreBox'

const box = new StoreBox('host.panel')

/**
 * What a person chooses in the host panel for this phone: a switch, an answer, a text. Kept over reloads and shared
 * by the phone's windows, the panel's own among them.
 */
export class PanelSetting<Value extends string | number | boolean> implements Source<Value> {
  private readonly listeners = new Listeners()

  constructor(
    private readonly name: string,
    private readonly defaultValue: Value,
  ) {}

  get value(): Value {
    return getStoreValue<unknown>(this.defaultValue, this.name, box) as Value
  }

  set value(value: Value) {
    setStoreValue(value, this.name, box)
    this.listeners.notify()
  }

  readonly getSnapshot = (): Value => this.value

  readonly subscribe = (listener: () => void): (() => void) => {
    const onStorage = (event: StorageEvent) => {
      if (event.key === null || event.key === `${box.name}/${this.name}`) listener()
    }
    window.addEventListener('storage', onStorage)
    const end = this.listeners.subscribe(listener)
    return () => {
      window.removeEventListener('storage', onStorage)
      end()
    }
  }
}
