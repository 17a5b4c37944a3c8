import { clearStoreBox, getStoreValue, StoreBox, setStoreValue } from './StoreBox'

const ownerKey = 'owner'

/** What lies in it is one person's: whoever uses the phone next finds it empty, and it is gone for good. */
export class OwnedBox extends StoreBox {
  /** Nobody is empty: what lies here waits until the same person signs in again. */
  belongTo(owner: string): this {
    const former = getStoreValue('', ownerKey, this)
    if (!owner || former === owner) return this
    this.forgetOwner()
    setStoreValue(owner, ownerKey, this)
    return this
  }

  forgetOwner(): void {
    const former = getStoreValue('', ownerKey, this)
    if (former) this.leaveOwner(former)
    clearStoreBox(this)
  }

  /** What the former owner has elsewhere goes too. */
  protected leaveOwner(_former: string): void {}
}
