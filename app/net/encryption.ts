import { base64FromBytes, bytesFromBase64 } from '../../shared/base64'
import { getLogger, type Logger } from '../core/log'
import { type HttpError, type HttpRequest, type HttpResponse, type Interceptor, urlOf } from './HttpClient'
import { describeRequest, shortText } from './NetLogInterceptor'
import { textOfBytes } from './packedText'
import { randomHex } from './randomHex'
import { rsaEncrypt, verifyResponseSignature } from './rsa'
import { serverSettings } from './serverSettings'

/** How the bodies of a call travel: in clear, under the key that app and server share, or under one of its own. */
export type EncryptType = 'none' | 'aes' | 'rsa'

export function resolveEncryptType(text: string): EncryptType {
  return text === 'aes' || text === 'rsa' ? text : 'none'
}

const netLog = getLogger('网络日志')
const utf8 = new TextEncoder()

async function aesKey(key: string, use: 'encrypt' | 'decrypt') {
  const bytes = utf8.encode(key)
  const format = { name: 'AES-CBC', iv: bytes }
  return { format, key: await crypto.subtle.importKey('raw', bytes, format, false, [use]) }
}

async function aesEncrypt(keyText: string, text: string): Promise<string> {
  const { format, key } = await aesKey(keyText, 'encrypt')
  return base64FromBytes(new Uint8Array(await crypto.subtle.encrypt(format, key, utf8.encode(text))))
}

async function decryptBody(response: HttpResponse, keyText: string): Promise<void> {
  const { format, key } = await aesKey(keyText, 'decrypt')
  const encrypted = bytesFromBase64(String(response.data))
  response.bytes = new Uint8Array(await crypto.subtle.decrypt(format, key, encrypted))
  response.data = await textOfBytes(response.bytes)
}

/** 16 characters, used for one request and its reply. */
const randomRequestKey = () => randomHex(8)

async function encryptBody(request: HttpRequest, key: string): Promise<void> {
  request.headers.AESEnable = 'YES'
  // Once encrypted, nothing can be packed any more.
  request.headers['X-Accept-Packed'] = 'gzip'
  if (!(request.body instanceof FormData)) {
    request.body = await aesEncrypt(key, JSON.stringify(request.body ?? null))
  }
}

/** A file travels in clear, and the call that asks for it. */
const encryptTypeOf = ({ extras }: HttpRequest): EncryptType =>
  extras.isFile ? 'none' : (extras.encryptType ?? 'none')

/** Encrypts what is sent and reads what comes back. When it can't encrypt, nothing is sent at all. */
export class EncryptInterceptor implements Interceptor {
  async onRequest(request: HttpRequest): Promise<void> {
    const mode = encryptTypeOf(request)
    if (mode === 'none') return
    try {
      const key = mode === 'rsa' ? await this.wrapRequestKey(request) : serverSettings().aesBodyKey
      await encryptBody(request, key)
    } catch (error) {
      netLog.severe(mode === 'rsa' ? '接口RSA加密失败' : '接口AES加密失败', error)
      throw error
    }
  }

  async onResponse(response: HttpResponse): Promise<void> {
    const mode = encryptTypeOf(response.request)
    if (mode === 'rsa') await this.openSignedReply(response)
    else if (mode === 'aes') await this.open(response, serverSettings().aesBodyKey, '接口AES解密失败')
  }

  /** A refusal by status is as encrypted as any other reply. */
  async onError({ response }: HttpError): Promise<undefined> {
    if (response) await this.onResponse(response)
  }

  private async wrapRequestKey({ headers, extras }: HttpRequest): Promise<string> {
    const key = randomRequestKey()
    extras.randomKey = key
    headers['X-Encryption-Key'] = await rsaEncrypt(publicKeyFor(extras), utf8.encode(key))
    return key
  }

  private async openSignedReply(response: HttpResponse): Promise<void> {
    const { extras } = response.request
    const sign = response.headers['x-encryption-sign'] ?? ''
    if (!(await verifyResponseSignature(publicKeyFor(extras), String(response.data), sign))) {
      netLog.severe('加密签名验证失败')
      response.untrusted = true
      return
    }
    await this.open(response, extras.randomKey ?? '', '接口RSA解密失败')
  }

  private async open(response: HttpResponse, key: string, failure: string): Promise<void> {
    try {
      await decryptBody(response, key)
    } catch (error) {
      netLog.severe(failure, error)
      response.untrusted = true
    }
  }
}

function publicKeyFor({ rsaPubKey }: { rsaPubKey?: string }): string {
  return rsaPubKey || serverSettings().rsaPublicKey
}

/** For clients that always use the key which app and server share. */
export class FixedKeyEncryptInterceptor implements Interceptor {
  constructor(
    private readonly isEnabled: boolean,
    private readonly logger: Logger,
  ) {}

  async onRequest(request: HttpRequest): Promise<void> {
    this.logger.info(describeRequest(request))
    if (!this.encrypts(request)) return
    try {
      await encryptBody(request, serverSettings().aesBodyKey)
    } catch (error) {
      this.logger.severe('接口加密失败', error)
      throw error
    }
  }

  async onResponse(response: HttpResponse): Promise<void> {
    if (!this.encrypts(response.request)) return
    try {
      await decryptBody(response, serverSettings().aesBodyKey)
      const { pathname } = new URL(urlOf(response.request))
      this.logger.info(`响应:${pathname}:${shortText(response.data)}`)
    } catch (error) {
      this.logger.severe('接口解密失败', error)
      response.untrusted = true
    }
  }

  /** A refusal by status is as encrypted as any other reply. */
  async onError({ response }: HttpError): Promise<undefined> {
    if (response) await this.onResponse(response)
  }

  /** A file travels in clear. */
  private encrypts({ extras }: HttpRequest): boolean {
    return this.isEnabled && !extras.isFile
  }
}
