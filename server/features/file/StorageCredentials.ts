import { randomBytes } from 'node:crypto'
import { StorageRefusal } from './StorageRefusal'

export interface IssuedCredentials {
  secret_id: string
  secret_key: string
  token: string
  /** seconds since the epoch */
  start_time: number
  expired_time: number
}

const validFor = 30 * 60
const now = () => Math.floor(Date.now() / 1000)
const randomText = () => randomBytes(24).toString('base64url')

/** Who may upload for how long. They end with the server; an app asks for new ones with each upload. */
export class StorageCredentials {
  private readonly issued = new Map<string, IssuedCredentials & { userId: number }>()

  issue(userId: number): IssuedCredentials {
    for (const [id, { expired_time }] of this.issued) {
      // Kept for a while longer, so that who comes late hears why.
      if (expired_time + validFor < now()) this.issued.delete(id)
    }
    const credentials = {
      secret_id: randomText(),
      secret_key: randomText(),
      token: randomText(),
      start_time: now(),
      expired_time: now() + validFor,
    }
    this.issued.set(credentials.secret_id, { ...credentials, userId })
    return credentials
  }

  /** Gives who may upload. */
  check(secretId: string, secretKey: string, token: string): number {
    const known = this.issued.get(secretId)
    if (known?.secret_key !== secretKey || known.token !== token)
      throw new StorageRefusal(403, 'AccessDenied')
    if (known.expired_time <= now()) throw new StorageRefusal(400, 'ExpiredToken')
    return known.userId
  }
}
