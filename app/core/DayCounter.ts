import { formatDate } from '../../shared/dates'
import { getStoreValue, removeStoreValue, type StoreBox, setStoreValue, storedKeys } from './StoreBox'

/** Counts something from midnight to midnight. What was counted on other days is forgotten. */
export class DayCounter {
  constructor(
    private readonly box: StoreBox,
    private readonly name: string,
  ) {}

  get today(): number {
    return getStoreValue(0, this.key, this.box)
  }

  countUp(): void {
    const count = this.today + 1
    for (const key of storedKeys(this.box)) if (key.startsWith(this.name)) removeStoreValue(key, this.box)
    setStoreValue(count, this.key, this.box)
  }

  private get key(): string {
    return `${this.name}_${formatDate(new Date())} 00:00:00.000`
  }
}
