import type { Tell } from './Api'
import type { Change, Database } from './database'
import { LiveMessages } from './LiveMessages'

/** A change from outside the server. One that runs tells its phones within two seconds. */
export function changeByCommand<Result>(
  db: Database,
  make: (change: Change, tell: Tell) => Promise<Result>,
): Promise<Result> {
  const live = new LiveMessages(db)
  return db.transaction().execute((change) =>
    make(change, async (userId, message) => {
      if (message) await live.write(change, userId, message)
    }),
  )
}
