import {
  constants,
  createHmac,
  createPrivateKey,
  createSign,
  generateKeyPairSync,
  type KeyObject,
  privateDecrypt,
  randomBytes,
} from 'node:crypto'
import { existsSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import { writeWhole } from './dataFolder'

interface StoredKeys {
  rsaPublicKey: string
  rsaPrivateKey: string
  aesBodyKey: string
  secret: string
}

/** Bytes of the key of a call, and of what it travels in. */
const keyLength = 16
const wrappedLength = 256

/** The keys of this server. They are made at its first start and never leave its data folder. */
export class ServerKeys {
  /** Reading the key from its text takes three times as long as using it. */
  private readonly rsaPrivateKey: KeyObject

  private constructor(private readonly keys: StoredKeys) {
    this.rsaPrivateKey = createPrivateKey(keys.rsaPrivateKey)
  }

  static open(folder: string | null): ServerKeys {
    const file = folder && join(folder, 'keys.json')
    const stored = file && existsSync(file) ? readFileSync(file, 'utf8') : ''
    // An empty one comes from a first start that was cut off: nothing was signed or kept with its keys.
    if (stored) return new ServerKeys(JSON.parse(stored))
    const { publicKey, privateKey } = generateKeyPairSync('rsa', {
      modulusLength: wrappedLength * 8,
      publicKeyEncoding: { type: 'spki', format: 'pem' },
      privateKeyEncoding: { type: 'pkcs8', format: 'pem' },
    })
    const keys: StoredKeys = {
      rsaPublicKey: publicKey,
      rsaPrivateKey: privateKey,
      aesBodyKey: randomBytes(8).toString('hex'),
      secret: randomBytes(32).toString('hex'),
    }
    if (file) writeWhole(file, JSON.stringify(keys, null, 2))
    return new ServerKeys(keys)
  }

  get rsaPublicKey(): string {
    return this.keys.rsaPublicKey
  }

  get aesBodyKey(): string {
    return this.keys.aesBodyKey
  }

  /**
   * The key that an app made for one call. Node no longer takes the padding of PKCS#1 v1.5 off, so it is done here. Bad
   * padding gives a key that nobody can foresee, the same one each time, and is found out in the same time: nothing
   * tells it from any wrong key, or recorded calls could be worked out.
   */
  unwrapRequestKey(wrapped: string): Buffer {
    const sent = Buffer.from(wrapped, 'base64')
    const wrong = Buffer.from(this.hash(`wrong key ${sent.toString('base64')}`), 'hex').subarray(0, keyLength)
    if (sent.length !== wrappedLength) return wrong
    try {
      const padded = privateDecrypt({ key: this.rsaPrivateKey, padding: constants.RSA_NO_PADDING }, sent)
      const begin = wrappedLength - keyLength
      let fault = (padded.readUInt16BE(0) ^ 2) | padded.readUInt8(begin - 1)
      for (const byte of padded.subarray(2, begin - 1)) fault |= (byte - 1) >>> 31
      const key = padded.subarray(begin)
      return fault === 0 ? key : wrong
    } catch {
      return wrong
    }
  }

  sign(text: string): string {
    return createSign('sha256').update(text).sign(this.rsaPrivateKey, 'base64')
  }

  /** For what must be recognised again but never read: tokens and codes. */
  hash(text: string): string {
    return createHmac('sha256', this.keys.secret).update(text).digest('hex')
  }
}
