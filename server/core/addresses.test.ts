import { expect, test } from 'vitest'
import { storedBy } from './addresses'

test.each([
  ['http://anna.localhost:5180/files/a.png', '/files/a.png'],
  ['https://pocket.test/icons/a.svg', '/icons/a.svg'],
  ['https://pocket.test/files/%E7%85%A7.png', '/files/%E7%85%A7.png'],
  ['https://pocket.test/files/照.png', ''],
  ['https://pocket.test/api/user', ''],
  ['https://elsewhere.test/files/a.png', ''],
  ['https://elsewhere.test/pocket.test/files/a.png', ''],
  ['https://pocket.test@elsewhere.test/files/a.png', ''],
  ['https://elsewhere.test/old.png', 'https://elsewhere.test/old.png'],
  ['javascript:alert(1)', ''],
])('of %s stays %j', (sent, kept) => {
  expect(storedBy(['pocket.test'])(sent, 'https://elsewhere.test/old.png')).toBe(kept)
})
