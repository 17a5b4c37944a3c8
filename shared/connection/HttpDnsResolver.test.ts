import { beforeEach, expect, test } from 'vitest'
import { HttpDnsResolver } from './HttpDnsResolver'
import { isPublicAddress } from './publicAddress'

let system: string[]
let backup: unknown
let now: number
const asked: string[] = []

beforeEach(() => {
  system = []
  backup = { code: 200, data: ['8.8.4.4'] }
  now = 0
  asked.length = 0
})

const resolver = () =>
  new HttpDnsResolver({
    systemLookup: async () => system,
    backupUrl: 'https://dns.test',
    pinnedAddresses: { 'dns.test': ['10.0.0.1'] },
    async getJson(url) {
      asked.push(url)
      return backup
    },
    now: () => now,
    log: () => {},
  })

test.each([
  ['8.8.8.8', true],
  ['172.32.0.1', true],
  ['100.128.0.1', true],
  ['2001:db8::1', true],
  ['252.1.1.1', true],
  ['127.0.0.1', false],
  ['172.31.255.255', false],
  ['100.64.0.1', false],
  ['239.1.1.1', false],
  ['::', false],
  ['::1', false],
  ['fd00::1', false],
  ['fe80::1', false],
  ['256.1.1.1', false],
  ['1:2:3', false],
  ['pocket.test', false],
])('%s is a public address: %s', (text, isPublic) => {
  expect(isPublicAddress(text)).toBe(isPublic)
})

test('what the phone finds serves at once; what only the backup service knows is kept for a while', async () => {
  const dns = resolver()
  system = ['8.8.8.8', '10.1.1.1']
  expect(await dns.resolveHost('pocket.test')).toEqual(['8.8.8.8'])
  system = ['10.1.1.1']
  expect(await dns.resolveHost('pocket.test')).toEqual([])
  expect(await dns.resolveHostBackup('pocket.test')).toEqual(['8.8.4.4'])
  expect(asked).toEqual(['https://dns.test/config/dns?mx-domain=pocket.test'])
  expect(await dns.resolveHost('pocket.test')).toEqual(['8.8.4.4'])
  now = 15 * 60_000 + 1
  expect(await dns.resolveHost('pocket.test')).toEqual([])
})

test('the backup service itself is found without asking it, and its nonsense counts as nothing', async () => {
  const dns = resolver()
  expect(await dns.resolveHostBackup('dns.test')).toEqual(['10.0.0.1'])
  expect(asked).toEqual([])
  for (const nonsense of [{ code: 500, data: ['8.8.4.4'] }, { code: 200 }, 'text']) {
    backup = nonsense
    expect(await dns.resolveHostBackup('pocket.test')).toEqual([])
  }
})

test('of a hundred and one hosts the one used longest ago is forgotten', async () => {
  const dns = resolver()
  for (let host = 0; host < 100; host += 1) await dns.resolveHostBackup(`${host}.test`)
  await dns.resolveHost('0.test')
  await dns.resolveHostBackup('100.test')
  expect([await dns.resolveHost('0.test'), await dns.resolveHost('1.test')]).toEqual([['8.8.4.4'], []])
})

test('a configuration is applied up to its first mistake', async () => {
  const dns = resolver()
  dns.applyDnsConfig(
    '{"ip_config": {"a.test": ["10.0.0.2"], "b.test": 1}, "http_dns_url": "https://other.test"}',
  )
  backup = null
  expect(await dns.resolveHostBackup('a.test')).toEqual(['10.0.0.2'])
  expect(await dns.resolveHostBackup('other.test')).toEqual([])
  expect(asked).toEqual(['https://other.test/config/dns?mx-domain=a.test'])
  dns.applyDnsConfig('{"ignore_ip_list": "10.0.0.2", "ip_config": {"a.test": ["10.0.0.3"]}}')
  expect(await dns.resolveHostBackup('a.test')).toEqual(['10.0.0.2'])
})
