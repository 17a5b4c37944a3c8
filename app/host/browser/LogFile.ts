import { single } from '../../core/single'

const pauseBeforeWriting = 500
/** Of half a second each. */
const mostPieces = 5000
/** What the server takes is 10 MB, and a Chinese character has 3 bytes. */
const longestText = (10 * 1024 * 1024) / 3

/** The log that a phone keeps on itself, in pieces. The oldest go when it gets too long. */
export class LogFile {
  private lines: string[] = []
  private timer: ReturnType<typeof setTimeout> | null = null
  private pieces: Promise<IDBDatabase> | null = null

  append(line: string): void {
    this.lines.push(line)
    this.timer ??= setTimeout(() => void this.write().catch(() => {}), pauseBeforeWriting)
  }

  /** Its newest part, as much as can be uploaded. */
  async read(): Promise<string> {
    await this.write()
    const pieces = await done(await this.store('readonly', (store) => store.getAll()))
    return pieces.join('').slice(-longestText)
  }

  private async write(): Promise<void> {
    this.timer = null
    const text = this.lines.map((line) => `${line}\n`).join('')
    this.lines = []
    if (!text) return
    const key = await done(await this.store('readwrite', (store) => store.add(text)))
    await this.store('readwrite', (store) => store.delete(IDBKeyRange.upperBound(Number(key) - mostPieces)))
  }

  private async store<Answer>(mode: IDBTransactionMode, use: (store: IDBObjectStore) => Answer) {
    this.pieces ??= openPieces()
    return use((await this.pieces).transaction('pieces', mode).objectStore('pieces'))
  }
}

function openPieces(): Promise<IDBDatabase> {
  const opening = indexedDB.open('phone.log')
  opening.onupgradeneeded = () => opening.result.createObjectStore('pieces', { autoIncrement: true })
  return done(opening)
}

function done<Answer>(request: IDBRequest<Answer>): Promise<Answer> {
  return new Promise((resolve, reject) => {
    request.onsuccess = () => resolve(request.result)
    request.onerror = () => reject(request.error)
  })
}

export const logFile = single(() => new LogFile())
