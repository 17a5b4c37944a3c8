import type { JsonObject } from '../../shared/json'
import { removeStoreValue, type StoreBox, tryStoreValue } from './StoreBox'
import { readStoredRecord } from './stores'

interface Kind<Value> {
  fromJson(json: JsonObject): Value
  toJson(value: Value): JsonObject
}

/** What somebody has begun and not saved yet. It outlives the page, the end of the app and a sign-in elsewhere. */
export class Unsaved<Value> {
  constructor(
    private readonly box: () => StoreBox,
    private readonly key: string,
    private readonly kind: Kind<Value>,
  ) {}

  get value(): Value | null {
    return readStoredRecord(this.box(), this.key, this.kind)
  }

  /** False when the phone has no room for it. */
  keep(value: Value): boolean {
    return tryStoreValue(this.kind.toJson(value), this.key, this.box())
  }

  forget(): void {
    removeStoreValue(this.key, this.box())
  }
}
