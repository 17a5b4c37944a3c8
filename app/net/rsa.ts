import { base64FromBytes, bytesFromBase64, bytesOfAscii } from '../../shared/base64'

const derOfPem = (pem: string) => bytesFromBase64(pem.replace(/-----[^-]+-----|\s/g, ''))
const base64OfUrlForm = (text: string) => text.replace(/-/g, '+').replace(/_/g, '/')

function numberOf(bytes: Uint8Array): bigint {
  return BigInt(`0x${Array.from(bytes, (byte) => byte.toString(16).padStart(2, '0')).join('')}`)
}

function bytesOf(value: bigint, length: number): Uint8Array {
  const digits = value.toString(16).padStart(length * 2, '0')
  return Uint8Array.from({ length }, (_, index) =>
    Number.parseInt(digits.slice(index * 2, index * 2 + 2), 16),
  )
}

function powerModulo(base: bigint, exponent: bigint, modulus: bigint): bigint {
  let result = 1n
  let square = base
  for (let rest = exponent; rest > 0n; rest >>= 1n) {
    if (rest & 1n) result = (result * square) % modulus
    square = (square * square) % modulus
  }
  return result
}

interface PublicKey {
  modulus: Uint8Array
  exponent: bigint
  /** Checks signatures. */
  verifier: CryptoKey
}

/** Each call needs the server's key. */
const known = new Map<string, Promise<PublicKey>>()

function publicKeyOf(pem: string): Promise<PublicKey> {
  const key = known.get(pem) ?? readPublicKey(pem)
  known.set(pem, key)
  return key
}

async function readPublicKey(pem: string): Promise<PublicKey> {
  const format = { name: 'RSASSA-PKCS1-v1_5', hash: 'SHA-256' }
  const verifier = await crypto.subtle.importKey('spki', derOfPem(pem), format, true, ['verify'])
  const { n = '', e = '' } = await crypto.subtle.exportKey('jwk', verifier)
  const bytesOfPart = (part: string) => bytesFromBase64(base64OfUrlForm(part))
  return { modulus: bytesOfPart(n), exponent: numberOf(bytesOfPart(e)), verifier }
}

/**
 * RSA with the padding of PKCS#1 v1.5, which the server asks for and browsers no longer offer. Browser
 * cryptography only reads the key.
 */
export async function rsaEncrypt(publicKeyPem: string, message: Uint8Array): Promise<string> {
  const { modulus, exponent } = await publicKeyOf(publicKeyPem)
  const padded = new Uint8Array(modulus.length)
  // 0, 2, random bytes without a zero, 0, the message
  padded[1] = 2
  padded.set(randomNonZeroBytes(modulus.length - message.length - 3), 2)
  padded.set(message, modulus.length - message.length)
  return base64FromBytes(bytesOf(powerModulo(numberOf(padded), exponent, numberOf(modulus)), modulus.length))
}

function randomNonZeroBytes(length: number): Uint8Array {
  const bytes = crypto.getRandomValues(new Uint8Array(length))
  return bytes.map((byte) => {
    let value = byte
    while (value === 0) value = crypto.getRandomValues(new Uint8Array(1))[0] ?? 0
    return value
  })
}

/** Whether the server signed exactly this text. */
export async function verifyResponseSignature(
  publicKeyPem: string,
  text: string,
  sign: string,
): Promise<boolean> {
  try {
    const { verifier } = await publicKeyOf(publicKeyPem)
    return await crypto.subtle.verify(verifier.algorithm, verifier, bytesFromBase64(sign), bytesOfAscii(text))
  } catch {
    return false
  }
}
