import { single } from '../../core/single'
import { done } from './indexedDb'

const pauseBeforeWriting = 500
/** Two million characters in all: the calls of some days. */
const mostPieces = 100
const fullPiece = /.{1,20000}/gs

/** The log that a phone keeps on itself, in pieces. The oldest go when it gets too long. */
export class LogFile {
  private lines: string[] = []
  private timer: ReturnType<typeof setTimeout> | null = null
  private pieces: Promise<IDBDatabase> | null = null

  append(line: string): void {
    this.lines.push(line)
    this.timer ??= setTimeout(() => void this.write().catch(() => {}), pauseBeforeWriting)
  }

  async read(): Promise<string> {
    await this.write()
    const pieces = await this.store('readonly')
    return (await done(pieces.getAll())).join('')
  }

  async clear(): Promise<void> {
    this.lines = []
    const pieces = await this.store('readwrite')
    await done(pieces.clear())
  }

  private async write(): Promise<void> {
    this.timer = null
    const text = this.lines.map((line) => `${line}\n`).join('')
    this.lines = []
    if (!text) return
    const pieces = await this.store('readwrite')
    const last = await done(pieces.openCursor(null, 'prev'))
    const [next = '', ...others] = `${last?.value ?? ''}${text}`.match(fullPiece) ?? []
    let newest = await done(last ? last.update(next) : pieces.add(next))
    for (const piece of others) newest = await done(pieces.add(piece))
    await done(pieces.delete(IDBKeyRange.upperBound(Number(newest) - mostPieces)))
  }

  private async store(mode: IDBTransactionMode): Promise<IDBObjectStore> {
    this.pieces ??= openPieces()
    return (await this.pieces).transaction('pieces', mode).objectStore('pieces')
  }
}

function openPieces(): Promise<IDBDatabase> {
  const opening = indexedDB.open('phone.log')
  opening.onupgradeneeded = () => opening.result.createObjectStore('pieces', { autoIncrement: true })
  return done(opening)
}

export const logFile = single(() => new LogFile())
