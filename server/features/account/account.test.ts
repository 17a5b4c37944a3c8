import { mkdirSync, mkdtempSync, readdirSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { setTimeout } from 'node:timers/promises'
import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import { aBill, nextCommand, startTestServer, type TestServer } from '../../testing'
import { createPair } from '../match/store'

let server: TestServer
beforeAll(async () => {
  server = await startTestServer()
})
afterAll(() => server.stop())

const phone = '+8613912345678'
const askForCode = async () =>
  (await server.call('POST', '/sms/login/send', { body: { to: phone } })).data as string
const signIn = (code: string, id = '') =>
  server.call('POST', '/login/phone', {
    body: { Phone: phone, PhoneCode: code },
    headers: { 'X-Request-ID': id },
  })

test('a code signs in once, also when the answer got lost, within five minutes and five tries', async () => {
  const code = await askForCode()
  expect(code).toMatch(/^\d{6}$/)
  const wrong = code === '000000' ? '111111' : '000000'
  expect(await signIn(wrong)).toEqual({ code: 400, data: null, msg: '验证码错误或已过期' })

  const { code: ok, data } = await signIn(code, 'the call')
  expect(ok).toBe(200)
  expect(data).toEqual([
    {
      Token: expect.any(String),
      Avatar: '',
      IsNew: true,
      ID: expect.any(Number),
      Nickname: '啾友5678',
      CreatedAt: expect.stringMatching(/^\d{4}-\d\d-\d\d \d\d:\d\d:\d\d$/),
    },
  ])
  expect((await signIn(code, 'the call')).code).toBe(200)
  for (const id of ['', 'another']) expect((await signIn(code, id)).code).toBe(400)

  const guessed = await askForCode()
  for (let tries = 0; tries < 5; tries += 1) await signIn(guessed === '000000' ? '111111' : '000000')
  expect((await signIn(guessed)).code).toBe(400)

  const old = await askForCode()
  vi.spyOn(Date, 'now').mockReturnValue(Date.now() + 5 * 60_000 + 1)
  expect((await signIn(old)).code).toBe(400)
  vi.restoreAllMocks()
})

test('a phone gets ten codes in ten minutes, and touches no code that another one has asked for', async () => {
  const to = '+8613911110000'
  const askOn = (phone: string) => server.call('POST', `/sms/login/send?deviceid=${phone}`, { body: { to } })
  const signInOn = async (phone: string, PhoneCode: unknown) =>
    (await server.call('POST', `/login/phone?deviceid=${phone}`, { body: { Phone: to, PhoneCode } })).code
  const { data: code } = await askOn('mine')
  const codes = []
  for (let count = 0; count < 11; count += 1) codes.push((await askOn('strange')).code)
  expect(codes).toEqual([...Array(10).fill(200), 400])
  for (let count = 0; count < 5; count += 1) expect(await signInOn('strange', code)).toBe(400)
  expect(await signInOn('mine', code)).toBe(200)
  expect((await askOn('mine')).code).toBe(200)
})

/** Calls of somebody behind a proxy. */
function from(target: TestServer, address: string, device: string) {
  const post = (path: string, body: object, id = '') =>
    target.call('POST', `${path}?deviceid=${device}`, {
      body,
      headers: { 'X-Forwarded-For': address, 'X-Request-ID': id },
    })
  const ask = (to: string) => post('/sms/login/send', { to })
  const signIn = (Phone: string, PhoneCode: unknown, id = '') =>
    post('/login/phone', { Phone, PhoneCode }, id)
  const guess = async (to: string) => {
    const { data } = await ask(to)
    for (let times = 0; times < 5; times += 1) await signIn(to, data === '000000' ? '111111' : '000000')
  }
  return { ask, signIn, guess }
}

test('many phones of one network use up nobody else’s codes, nor those of a known phone', async () => {
  const proxied = await startTestServer({ isBehindProxy: true })
  const own = from(proxied, '6.6.6.6, 192.0.2.1', 'own')
  await own.signIn(phone, (await own.ask(phone)).data)
  const asked = []
  for (let count = 0; count < 21; count += 1)
    asked.push((await from(proxied, `2001:db8:7:1::${count}`, `${count}`).ask(phone)).msg)
  expect(asked).toEqual([...Array(20).fill(''), '验证码发送过于频繁，请明天再试'])
  expect((await from(proxied, '2001:db8:7:2::1', 'new').ask(phone)).msg).toBe('')
  const beside = {
    kind: 'sms-from-neighbours-to-number',
    subject: `2001:db8:7::/48 ${phone}`,
    at: Date.now(),
  }
  // With the 21 that these two networks have asked for.
  await proxied.services.db
    .insertInto('attempt')
    .values({ ...beside, size: 79 })
    .execute()
  expect((await from(proxied, '2001:db8:7:3::1', 'new').ask(phone)).msg).toBe(
    '验证码发送过于频繁，请明天再试',
  )
  const earlier = { kind: 'sms-from-address', subject: '192.0.2.1', size: 100, at: Date.now() }
  await proxied.services.db.insertInto('attempt').values(earlier).execute()
  expect((await from(proxied, '192.0.2.1', 'new').ask(phone)).msg).toBe('验证码发送过于频繁，请1分钟后再试')
  expect((await own.ask(phone)).msg).toBe('')
  expect((await from(proxied, '192.0.2.1, 192.0.2.9', 'new').ask(phone)).msg).toBe('')
  // Some of the known ones may belong to a former partner now: all together have no more than others after that.
  const often = { kind: 'sms-to-own-phones', subject: phone, size: 50, at: Date.now() }
  await proxied.services.db.insertInto('attempt').values(often).execute()
  expect((await own.ask(phone)).msg).toBe('验证码发送过于频繁，请1分钟后再试')
  await proxied.stop()
})

test('whoever has bound a number has no phones that count as known to it by other sign-ins', async () => {
  const proxied = await startTestServer({ isBehindProxy: true })
  const [anna, ben] = [await proxied.aPerson(), await proxied.aPerson()]
  const call = async (path: string, body: object, method = 'POST') =>
    (await proxied.call(method, path, { token: ben.token, body })).data
  const onPhone = from(proxied, '192.0.2.1', 'by number')
  const own = await onPhone.signIn(ben.phone, (await onPhone.ask(ben.phone)).data)
  const { Token: token } = (own.data as { Token: string }[])[0] ?? { Token: '' }
  const PhoneCode = (await proxied.call('POST', '/sms/bind/send', { token, body: { to: anna.phone } })).data
  await proxied.call('PATCH', '/user/bind', { token, body: { Phone: anna.phone, PhoneCode } })
  const person = { company: 'wechat', subject: 'ben', nickname: '本' }
  await proxied.services.db
    .insertInto('identity')
    .values({ user_id: ben.id, kind: 'wechat', subject: 'ben' })
    .execute()
  const Authcode = await call('/stand-in/vouch', person)
  await call('/login/wechat?deviceid=by-wechat', { Authcode })
  const asked = {
    kind: 'sms-from-address-to-number',
    subject: `192.0.2.1 ${anna.phone}`,
    size: 20,
    at: Date.now(),
  }
  await proxied.services.db.insertInto('attempt').values(asked).execute()
  for (const device of ['by number', 'by-wechat'])
    expect((await from(proxied, '192.0.2.1', device).ask(anna.phone)).msg).toBe(
      '验证码发送过于频繁，请明天再试',
    )
  await proxied.stop()
})

const ofPerson = (people: { phone: string }[], count: number) => people[count]?.phone ?? ''

test.each([
  ['one number', 5, (people: { phone: string }[]) => ofPerson(people, 0), '2001:db8:#::1', '2001:db8:8::1'],
  [
    'ever other numbers from networks beside each other',
    3,
    ofPerson,
    '2001:db8:7:#::1',
    '2001:db8:7:ffff::1',
  ],
  // Their owners would find accounts in which a stranger reads along.
  [
    'numbers without an account',
    3,
    (_: unknown, count: number) => `+861391234${1000 + count}`,
    '2001:db8:7:#::1',
    '2001:db8:7::1',
  ],
])(
  'after many wrong codes for %s a new phone needs two right ones',
  async (_, times, numberOf, guesser, address) => {
    const proxied = await startTestServer({ isBehindProxy: true })
    const people = []
    for (let count = 0; count < 3; count += 1) people.push(await proxied.aPerson())
    const [anna] = people as [(typeof people)[0]]
    for (let count = 0; count < times; count += 1)
      await from(proxied, guesser.replace('#', `${count}`), `${count}`).guess(numberOf(people, count))
    const phone = from(proxied, address, 'new')
    const { data: first } = await phone.ask(anna.phone)
    // Each call comes twice, as its first answer got lost.
    for (let times = 0; times < 2; times += 1)
      expect((await phone.signIn(anna.phone, first, 'first')).msg).toBe(
        '为了账号安全，请重新获取验证码，再验证一次',
      )
    expect((await phone.signIn(anna.phone, first)).code).toBe(400)
    const { data: second } = await phone.ask(anna.phone)
    for (let times = 0; times < 2; times += 1)
      expect((await phone.signIn(anna.phone, second, 'second')).code).toBe(200)
    expect((await phone.signIn(anna.phone, (await phone.ask(anna.phone)).data)).code).toBe(200)
    await proxied.stop()
  },
)

test('whoever guesses from a few addresses has nobody elsewhere asked for a second code', async () => {
  const proxied = await startTestServer({ isBehindProxy: true })
  const people = await Promise.all(Array.from({ length: 30 }, () => proxied.aPerson()))
  const guessFrom = async (address: number) => {
    for (const { phone } of people.slice(2 * address, 2 * address + 10))
      await from(proxied, `192.0.2.${address}`, `${address}`).guess(phone)
  }
  await Promise.all(Array.from({ length: 9 }, (_, address) => guessFrom(address)))
  const anna = await proxied.aPerson()
  const phone = from(proxied, '198.51.100.1', 'new')
  expect((await phone.signIn(anna.phone, (await phone.ask(anna.phone)).data)).code).toBe(200)
  await proxied.stop()
})

test('all phones that know a number have its wrong codes together: somebody may have made dozens of them', async () => {
  const proxied = await startTestServer({ isBehindProxy: true })
  const phones = ['one', 'other'].map((device) => from(proxied, '192.0.2.1', device))
  const signIn = async ({ ask, signIn }: ReturnType<typeof from>) =>
    (await signIn(phone, (await ask(phone)).data)).msg
  for (const one of phones) expect(await signIn(one)).toBe('')
  for (const one of phones) for (let count = 0; count < 5; count += 1) await one.guess(phone)
  for (const one of phones) expect(await signIn(one)).toBe('为了账号安全，请重新获取验证码，再验证一次')
  await proxied.stop()
})

test('codes that were only mistyped have nobody else at the address asked for a second one', async () => {
  const proxied = await startTestServer({ isBehindProxy: true })
  const people = await Promise.all(Array.from({ length: 5 }, () => proxied.aPerson()))
  const signInAnew = async (phone: string, mistyped: number) => {
    const onPhone = from(proxied, '192.0.2.1', `new of ${phone}`)
    const { data } = await onPhone.ask(phone)
    for (let times = 0; times < mistyped; times += 1)
      await onPhone.signIn(phone, data === '000000' ? '111111' : '000000')
    return (await onPhone.signIn(phone, data)).code
  }
  for (const { phone } of people) expect(await signInAnew(phone, 3)).toBe(200)
  // Whoever never types the right one counts.
  for (const { phone } of people.slice(0, 2)) await from(proxied, '192.0.2.1', 'strange').guess(phone)
  expect(await signInAnew((await proxied.aPerson()).phone, 0)).toBe(400)
  await proxied.stop()
})

test('a new sign-in ends the older one, and its window hears of it', async () => {
  const first = await server.aPerson(phone)
  const { lines } = await first.openChat()
  const second = await server.aPerson(phone)
  expect(second.id).toBe(first.id)

  expect(await nextCommand(lines)).toMatchObject({ type: 1 })
  expect(await first.send('GET', '/api/user/profile')).toMatchObject({
    code: 1005,
    msg: expect.stringMatching(/./),
  })
  expect((await second.send('GET', '/api/user/profile')).code).toBe(200)
})

test('a profile changes only where something was sent, and the partner hears of it', async () => {
  const { anna, ben } = await server.aPair()
  await anna.send('PATCH', '/api/user/profile', {
    nickname: '安娜',
    birthday: '1999-03-31',
    is_register: true,
  })
  await anna.send('PATCH', '/api/user/profile', { gender: 2 })
  const { data } = await ben.send<Record<string, Record<string, unknown>>>('GET', '/api/user/profile')
  expect(data.ta).toMatchObject({
    id: anna.id,
    nickname: '安娜',
    gender: 2,
    birthday: '1999-03-31',
    is_virtual: false,
  })
  expect(data.me?.phone).toBe(ben.phone.slice(3))
  expect(data.ta).not.toHaveProperty('phone')
  expect(data.ta).not.toHaveProperty('match_code')
  expect(data.match).toMatchObject({ id: expect.any(Number), created_at_timestamp: expect.any(Number) })

  const alone = await server.aPerson()
  const profile = await alone.send('GET', '/api/user/profile')
  expect(profile.data).toEqual({ me: expect.objectContaining({ new_home_page: true, show_ocr: false }) })

  for (const [body, msg] of [
    [{ nickname: '   ' }, '昵称不可为空'],
    [{ nickname: '\u200b\u3164' }, '昵称不可为空'],
    [{ nickname: '一二三四五六七' }, '昵称最多6个字符'],
    [{ nickname: '小 啾\u200b朵' }, '这个昵称是小啾朵的，换一个吧~'],
    [{ nickname: '\u2f29啾朵' }, '这个昵称是小啾朵的，换一个吧~'],
    [{ nickname: '小\u0323啾朶' }, '这个昵称是小啾朵的，换一个吧~'],
    [{ nickname: '小·揪朵' }, '这个昵称是小啾朵的，换一个吧~'],
    [{ nickname: '小啾ˌ朵' }, '这个昵称是小啾朵的，换一个吧~'],
    [{ nickname: '啾朵口袋' }, '这个昵称是小啾朵的，换一个吧~'],
    [{ nickname: '啾朵客·服' }, '这个昵称看起来像官方的，换一个吧~'],
    [{ nickname: '小助手' }, '这个昵称看起来像官方的，换一个吧~'],
    [{ nickname: '系統通知' }, '这个昵称看起来像官方的，换一个吧~'],
    [{ nickname: '\u2800' }, '昵称不可为空'],
    [{ gender: 3 }, '性别不正确'],
    [{ birthday: '2023-02-31' }, '生日不正确'],
    [{ avatar: 'javascript:alert(1)' }, '头像地址不正确'],
    [{ avatar: 'https://example.com/files/me.png' }, '头像地址不正确'],
  ] as const) {
    expect(await anna.send('PATCH', '/api/user/profile', body)).toEqual({ code: 400, data: null, msg })
  }
})

test('an account closes once partner and vaults are gone; a former partner keeps the history', async () => {
  const { anna, ben } = await server.aPair()
  const { db, filesFolder } = server.services
  const folder = join(filesFolder, 'fenmo', 'image', String(anna.id))
  mkdirSync(folder, { recursive: true })
  for (const name of ['old.png', 'shown.png']) writeFileSync(join(folder, name), '')
  const images = [`${server.address}/files/fenmo/image/${anna.id}/shown.png`]
  const close = () => anna.send('DELETE', '/api/user')
  await anna.send('PATCH', '/api/user/profile', { nickname: '安娜' })
  await anna.send('POST', '/api/flows', aBill({ amount: 1, images }))
  const { pair_id } = await db
    .selectFrom('pair_member')
    .select('pair_id')
    .where('user_id', '=', anna.id)
    .executeTakeFirstOrThrow()
  const written = { id: 9, number: 9, pair_id, sender_id: anna.id, body: '{"text":"戒指3000"}', at: 9 }
  await db.insertInto('chat_message').values(written).execute()
  expect(await close()).toEqual({ code: 400, data: null, msg: '请先解除匹配' })
  await anna.send('DELETE', '/api/match')
  await db.insertInto('vault').values({ id: 1, user_id: anna.id, name: '旅行' }).execute()
  expect((await anna.send('GET', '/api/vaults')).data).toMatchObject({ list: [{ name: '旅行' }] })
  expect(await close()).toEqual({ code: 400, data: null, msg: '请先注销账号下的所有小金库' })
  await db.deleteFrom('vault').execute()
  await anna.send('POST', '/api/match/virtual')
  await anna.send('POST', '/api/flows', aBill({ amount: 2 }))

  expect((await close()).code).toBe(200)
  expect((await anna.send('GET', '/api/user/profile')).code).toBe(1005)
  const left = await db.selectFrom('bill').select('amount').where('author_id', '=', anna.id).execute()
  expect(left).toEqual([{ amount: 1 }])
  const former = db.selectFrom('pair_member').select('nickname').where('user_id', '=', anna.id)
  expect(await former.execute()).toEqual([{ nickname: '安娜' }, { nickname: null }])
  expect((await ben.send('GET', '/api/user/profile')).code).toBe(200)
  await vi.waitFor(() => expect(readdirSync(folder)).toEqual(['shown.png']))

  const again = await server.aPerson(anna.phone)
  expect(again.id).not.toBe(anna.id)

  const said = db.selectFrom('chat_message').select('id').where('sender_id', '=', anna.id)
  await vi.waitFor(async () => expect(await said.execute()).toEqual([]))

  // Nobody is left who could look.
  expect((await ben.send('DELETE', '/api/user')).code).toBe(200)
  await vi.waitFor(async () => {
    expect(readdirSync(folder)).toEqual([])
    const bills = db.selectFrom('bill').select('amount').where('author_id', '=', anna.id)
    expect([await bills.execute(), await former.execute()]).toEqual([
      [],
      [{ nickname: null }, { nickname: null }],
    ])
  })
})

test('nobody has new limits by closing the account and signing up again, more than ten times a day', async () => {
  const to = '+8613911110009'
  const signUp = async (phone: number) => {
    const query = `?deviceid=again${phone}`
    const { data: PhoneCode } = await server.call('POST', `/sms/login/send${query}`, { body: { to } })
    return server.call('POST', `/login/phone${query}`, { body: { Phone: to, PhoneCode } })
  }
  for (let times = 0; times < 10; times += 1) {
    const { data } = await signUp(times)
    const [{ Token: token }] = data as [{ Token: string }]
    expect((await server.call('DELETE', '/api/user', { token })).code).toBe(200)
  }
  expect((await signUp(10)).msg).toContain('明天')
})

test('pictures of a closed account go with the last one who could see them, also by another match', async () => {
  const { anna, ben } = await server.aPair()
  const { db, filesFolder } = server.services
  const folder = join(filesFolder, 'fenmo', 'image', String(anna.id))
  mkdirSync(folder, { recursive: true })
  writeFileSync(join(folder, 'shown.png'), '')
  const images = [`${server.address}/files/fenmo/image/${anna.id}/shown.png`]
  await anna.send('POST', '/api/flows', aBill({ images }))
  const { data } = await ben.send('GET', '/api/user/profile')
  await anna.send('DELETE', '/api/match')
  const carl = await server.aPerson()
  await db.transaction().execute((change) => createPair(change, ben.id, carl.id))
  const { id: match_id } = data.match as { id: number }
  expect((await ben.send('POST', '/api/flows/history', { match_id })).data).toEqual({ count: 1 })
  await ben.send('DELETE', '/api/match')
  for (const person of [anna, ben]) {
    expect((await person.send('DELETE', '/api/user')).code).toBe(200)
    const isCleared = async () => (await db.selectFrom('closed_account').selectAll().execute()).length === 0
    await vi.waitFor(async () => expect(await isCleared()).toBe(true))
    expect(readdirSync(folder)).toEqual(['shown.png'])
  }
  expect((await carl.send('DELETE', '/api/user')).code).toBe(200)
  await vi.waitFor(() => expect(readdirSync(folder)).toEqual([]))
})

test('what somebody had entered alone goes with the account, also where a match has taken it along', async () => {
  const { db } = server.services
  const [anna, ben] = [await server.aPerson(), await server.aPerson()]
  const spend = (amount: number) => anna.send('POST', '/api/flows', aBill({ amount }))
  await spend(1)
  const id = await db.transaction().execute((change) => createPair(change, anna.id, ben.id))
  await db.updateTable('pair').set({ started_at: '2026-01-01 00:00:00' }).where('id', '=', id).execute()
  await spend(2)
  await anna.send('DELETE', '/api/match')
  expect((await anna.send('DELETE', '/api/user')).code).toBe(200)
  const left = db.selectFrom('bill').select('amount').where('author_id', '=', anna.id)
  await vi.waitFor(async () => expect(await left.execute()).toEqual([{ amount: 2 }]))
})

test('nothing is left of two who close their accounts at the same time', async () => {
  const { anna, ben } = await server.aPair()
  const { db, filesFolder } = server.services
  const folder = join(filesFolder, 'fenmo', 'image', String(anna.id))
  mkdirSync(folder, { recursive: true })
  writeFileSync(join(folder, 'shown.png'), '')
  const images = [`${server.address}/files/fenmo/image/${anna.id}/shown.png`]
  // To look through each of these books takes a while.
  for (let matches = 0; matches < 10; matches += 1) {
    await anna.send('POST', '/api/flows', aBill({ images }))
    await anna.send('DELETE', '/api/match')
    await db.transaction().execute((change) => createPair(change, anna.id, ben.id))
  }
  await anna.send('DELETE', '/api/match')
  await anna.send('DELETE', '/api/user')
  await setTimeout(50)
  await ben.send('DELETE', '/api/user')
  await vi.waitFor(() => expect(readdirSync(folder)).toEqual([]))
})

test('a closed account goes piece by piece, also when the server ends in between', async () => {
  const dataFolder = mkdtempSync(join(tmpdir(), 'pocket-closed-'))
  let own = await startTestServer({ dataFolder })
  const anna = await own.aPerson()
  await anna.send('POST', '/api/match/virtual')
  for (const month of ['10', '11', '12']) {
    const list = Array.from({ length: 2500 }, (_, index) =>
      aBill({ date: `2026-${month}-${10 + (index % 20)}` }),
    )
    expect((await anna.send('POST', '/api/flows/import/batch', { list })).code).toBe(200)
  }
  const left = async () => (await own.services.db.selectFrom('bill').select('id').execute()).length
  expect((await anna.send('DELETE', '/api/user')).code).toBe(200)
  expect(await left()).toBeGreaterThan(0)
  await own.stop()
  own = await startTestServer({ dataFolder })
  await vi.waitFor(async () => expect(await left()).toBe(0))
  await own.stop()
  rmSync(dataFolder, { recursive: true })
})
