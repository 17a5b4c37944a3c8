import { withNeighbours } from '../../core/addressOf'
import { hasAttemptsLeft, putRight, recordAttempt, recordMistake } from '../../core/attempts'
import type { Database } from '../../core/database'
import { Refusal } from '../../core/Refusal'
import { isOwnPhone } from './sessions'
import { type CodeOwner, userOfPhone } from './store'

export const wrongCode = new Refusal('验证码错误或已过期')

/**
 * Whoever guesses long enough opens somebody's account by chance, or begins one that the owner of a number finds later, and
 * reads what is written there. Where there were too many wrong codes, a phone that the server doesn't know needs two right
 * ones, one after the other: nobody guesses both, and nobody is locked out.
 * `right` is the id of the code, if it was right.
 */
export async function guardFromGuesses(
  db: Database,
  owner: CodeOwner,
  address: string | null,
  right: number | null,
): Promise<void> {
  const isOfNobody = !(await userOfPhone(db, owner.phone))
  const counts = (await isOwnPhone(db, owner))
    ? ([['wrong-sms-code-on-own-phones', owner.phone]] as const)
    : ([
        ['wrong-sms-code-to-number', owner.phone],
        ...(address ? ([['wrong-sms-code-from-address', withNeighbours(address)]] as const) : []),
        [isOfNobody ? 'wrong-sms-code-of-nobody' : 'wrong-sms-code', ''],
      ] as const)
  const left = await Promise.all(counts.map(([kind, subject]) => hasAttemptsLeft(db, kind, subject)))
  const typist = [owner.phone, owner.device_id, ...counts.flat()].join(' ')
  if (!right) {
    if (left.every(Boolean)) await recordMistake(db, typist, counts)
    return
  }
  if (!left.every(Boolean) && !(await isSecond(db, owner, right)))
    throw new Refusal('为了账号安全，请重新获取验证码，再验证一次')
  // They were mistyped: thousands may share an address, and some of them mistype one each hour.
  await putRight(db, typist, counts)
}

/** The same code doesn't count twice, and gets the same answer each time. */
function isSecond(db: Database, { phone, device_id }: CodeOwner, code: number): Promise<boolean> {
  const subject = `${phone} ${device_id}`
  return db.transaction().execute(async (change) => {
    const isNew = (subject: string) => hasAttemptsLeft(change, 'first-of-two-sms-codes', subject)
    const thisOne = `${subject} ${code}`
    if (!(await isNew(subject))) return isNew(thisOne)
    for (const first of [subject, thisOne]) await recordAttempt(change, 'first-of-two-sms-codes', first)
    return false
  })
}
