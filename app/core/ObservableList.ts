import { ChangeSource } from './Observable'

export type ElementChangeType = 'add' | 'remove' | 'update'

/** One element changed. */
export class ElementChange<Item> {
  constructor(
    readonly index: number,
    readonly type: ElementChangeType,
    readonly newValue: Item | null,
    readonly oldValue: Item | null,
  ) {}

  toString(): string {
    return `ElementChange:OperationType.${this.type},${this.index},${this.oldValue}=>${this.newValue}`
  }
}

/** A run of elements changed at once. */
export class RangeChange<Item> {
  constructor(
    readonly index: number,
    readonly removed: readonly Item[],
    readonly inserted: readonly Item[],
  ) {}

  toString(): string {
    const textOf = (items: readonly Item[]) => (items.length > 0 ? `[${items.join(', ')}]` : '0')
    return `RangeChange:${this.index},${textOf(this.removed)}=>${textOf(this.inserted)}`
  }
}

export type ListChange<Item> = ElementChange<Item>[] | RangeChange<Item>

/**
 * A list of a view model. Each changing operation hands out a new array, or React wouldn't redraw, and posts
 * one change; an operation that changes nothing posts none. Once closed it still changes, but silently.
 */
export class ObservableList<Item> extends ChangeSource<ListChange<Item>> implements Iterable<Item> {
  constructor(private list: readonly Item[] = []) {
    super()
  }

  get items(): readonly Item[] {
    return this.list
  }

  get length(): number {
    return this.list.length
  }

  [Symbol.iterator](): Iterator<Item> {
    return this.list[Symbol.iterator]()
  }

  readonly getSnapshot = (): readonly Item[] => this.list

  asIndexMap(): ReadonlyMap<number, Item> {
    return new Map(this.list.entries())
  }

  at(index: number): Item {
    if (!(index in this.list)) throw new RangeError(`no element ${index} in a list of ${this.length}`)
    return this.list[index] as Item
  }

  get first(): Item {
    if (this.length === 0) throw new RangeError('No element')
    return this.at(0)
  }

  get last(): Item {
    if (this.length === 0) throw new RangeError('No element')
    return this.at(this.length - 1)
  }

  /** The only item. */
  get single(): Item {
    if (this.length > 1) throw new RangeError('Too many elements')
    return this.first
  }

  indexOfItem(item: Item): number {
    return this.list.indexOf(item)
  }

  indexWhere(test: (item: Item) => boolean): number {
    return this.list.findIndex(test)
  }

  addItem(item: Item): void {
    this.insertAt(this.length, item)
  }

  insertAt(index: number, item: Item): void {
    this.change(this.list.toSpliced(index, 0, item), [new ElementChange(index, 'add', item, null)])
  }

  setItemAt(index: number, item: Item): void {
    const old = this.at(index)
    if (old !== item)
      this.change(this.list.with(index, item), [new ElementChange(index, 'update', item, old)])
  }

  removeItemAt(index: number): Item {
    const old = this.at(index)
    this.change(this.list.toSpliced(index, 1), [new ElementChange<Item>(index, 'remove', null, old)])
    return old
  }

  /** Whether the item was there. */
  removeItem(item: Item): boolean {
    const index = this.indexOfItem(item)
    if (index >= 0) this.removeItemAt(index)
    return index >= 0
  }

  removeLastItem(): Item {
    const { last } = this
    this.setListLength(this.length - 1)
    return last
  }

  removeItemsWhere(test: (item: Item) => boolean): void {
    const removed = this.list.flatMap((item, index) =>
      test(item) ? [new ElementChange<Item>(index, 'remove', null, item)] : [],
    )
    if (removed.length === 0) return
    const gone = new Set(removed.map((change) => change.index))
    this.change(
      this.list.filter((_, index) => !gone.has(index)),
      removed,
    )
  }

  /** In natural order without a comparison: numbers by their size, not as text. */
  sortItems(compare = (a: Item, b: Item) => (a < b ? -1 : a > b ? 1 : 0)): void {
    const sorted = this.list.toSorted(compare)
    const moved = sorted.flatMap((item, index) => {
      const old = this.at(index)
      return item === old ? [] : [new ElementChange(index, 'update', item, old)]
    })
    if (moved.length > 0) this.change(sorted, moved)
  }

  clearList(): void {
    this.setListLength(0)
  }

  /** Cuts the list, or fills it up with the given item. */
  setListLength(length: number, filler?: Item): void {
    if (length < this.length) {
      this.change(this.list.slice(0, length), new RangeChange(length, this.list.slice(length), []))
    } else {
      this.addAllItems(Array.from({ length: length - this.length }, () => filler as Item))
    }
  }

  /** Puts items of the source in the place of `start` up to `end`; each that differs is a change of its own. */
  setRangeItems(start: number, end: number, source: Iterable<Item>, skipCount = 0): void {
    if (start < 0 || end < start || end > this.length) throw new RangeError(`no range ${start} to ${end}`)
    if (start === end) return
    if (skipCount < 0) throw new RangeError('skipCount')
    const given = [...source].slice(skipCount, skipCount + end - start)
    if (given.length < end - start) throw new RangeError('Too few elements')
    const changes = given.map((item, index) => [start + index, item] as const)
    for (const change of skipCount < start ? changes.reverse() : changes) this.setItemAt(...change)
  }

  addAllItems(items: Iterable<Item>): void {
    this.insertAllAt(this.length, items)
  }

  insertAllAt(index: number, items: Iterable<Item>): void {
    const inserted = [...items]
    if (inserted.length === 0) return
    this.change(this.list.toSpliced(index, 0, ...inserted), new RangeChange(index, [], inserted))
  }

  /** Always posts a change, also for an empty list in place of an empty one. */
  replaceObservableList(items: readonly Item[]): void {
    this.change(items, new RangeChange(0, this.list, items))
  }

  private change(items: readonly Item[], change: ListChange<Item>): void {
    this.list = items
    this.post(change)
  }
}
