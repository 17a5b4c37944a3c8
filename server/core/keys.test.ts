import { constants, publicEncrypt } from 'node:crypto'
import { expect, test } from 'vitest'
import { ServerKeys } from './keys'

const keys = ServerKeys.open(null)
const sent = 'the key of a call'.slice(0, 16)

/** As it arrives, with changes to its padding. */
function wrapped(changes: Record<number, number> = {}) {
  const padded = Buffer.alloc(256, 7)
  padded.set([0, 2])
  padded.write(`\0${sent}`, 239)
  for (const [place, byte] of Object.entries(changes)) padded[Number(place)] = byte
  return publicEncrypt({ key: keys.rsaPublicKey, padding: constants.RSA_NO_PADDING }, padded)
}

test('the key of a call is read', () => {
  expect(keys.unwrapRequestKey(wrapped().toString('base64')).toString()).toBe(sent)
})

test.each([
  ['another kind of padding', wrapped({ 1: 1 })],
  ['padding that ends early', wrapped({ 100: 0 })],
  ['a key that is too long', wrapped({ 239: 7 })],
  ['something else', Buffer.from('something else')],
  ['a number that is too large', Buffer.alloc(256, 255)],
])('%s gives one wrong key, in whatever way it is written', (_what, content) => {
  const text = content.toString('base64')
  const key = keys.unwrapRequestKey(text)
  expect(key).toHaveLength(16)
  expect(key.toString()).not.toBe(sent)
  for (const again of [text, ` ${text}\n`, content.toString('base64url')])
    expect(keys.unwrapRequestKey(again)).toEqual(key)
  expect(keys.unwrapRequestKey(wrapped({ 1: 3 }).toString('base64'))).not.toEqual(key)
})
