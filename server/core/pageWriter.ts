import { closeSync, fsyncSync, openSync } from 'node:fs'
import Sqlite from 'better-sqlite3'
import { answerQuestions } from './answerQuestions'

const isFull = (error: unknown) => error instanceof Sqlite.SqliteError && error.code === 'SQLITE_FULL'

const server = process.ppid

/** Brings into a book what waits beside it, as far as nobody reads what stood there before. */
answerQuestions((file: string) => {
  const sqlite = new Sqlite(file, { fileMustExist: true })
  sqlite.pragma('synchronous = FULL')
  try {
    sqlite.pragma('wal_checkpoint(PASSIVE)')
  } catch (error) {
    // What waits is safe, and the disk may have room later.
    if (!isFull(error)) throw error
  }
  // The last to close a book takes `book.db-wal` away, and where the server has ended somebody may be copying both.
  if (process.ppid !== server) process.kill(process.pid, 'SIGKILL')
  sqlite.close()
  // While the server goes on writing SQLite leaves this to whoever brings in the last: everybody would wait for it.
  const book = openSync(file, 'r+')
  fsyncSync(book)
  closeSync(book)
  return true
})
