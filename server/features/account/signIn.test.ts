import { afterAll, beforeAll, expect, test } from 'vitest'
import { startTestServer, type TestServer } from '../../testing'
import { startSession, startWaiting } from './sessions'

let server: TestServer
beforeAll(async () => {
  server = await startTestServer()
})
afterAll(() => server.stop())

interface Account {
  Token: string
  IsNew: boolean
  ID: number
  Nickname: string
}

const post = (path: string, body: object, token = '') => server.call('POST', path, { body, token })
const opensBook = async (token: string) =>
  (await server.call('GET', '/api/user/profile', { token })).code === 200

async function vouchFor(company: string, subject: string, nickname = ''): Promise<string> {
  return (await post('/stand-in/vouch', { company, subject, nickname })).data as string
}

async function byWechat(subject: string, nickname = '小微'): Promise<Account> {
  const { data } = await post('/login/wechat', { Authcode: await vouchFor('wechat', subject, nickname) })
  return data as Account
}

async function bind(token: string, phone: string) {
  const { data: code } = await post('/sms/bind/send', { to: phone }, token)
  return server.call('PATCH', '/user/bind', { token, body: { Phone: phone, PhoneCode: code } })
}

async function byPhone(phone: string): Promise<Account[]> {
  const { data: code } = await post('/sms/login/send', { to: phone })
  return (await post('/login/phone', { Phone: phone, PhoneCode: code })).data as Account[]
}

test('a code of another app signs in once, and always to the same account', async () => {
  const code = await vouchFor('wechat', 'wx-anna', '\u202e一二\n三四五六七')
  expect((await post('/login/qq', { Accesstoken: code })).code).toBe(400)
  const { data } = await post('/login/wechat', { Authcode: code })
  expect(data).toMatchObject({ IsNew: true, Nickname: '一二三四五六' })
  expect((await post('/login/wechat', { Authcode: code })).code).toBe(400)
  const again = await byWechat('wx-anna', 'anna')
  expect(again.ID).toBe((data as Account).ID)
  const profile = await server.call('GET', '/api/user/profile', { token: again.Token })
  expect(profile.data).toMatchObject({ me: { nickname: '一二三四五六', login_type: '微信登录' } })
})

test.each([
  ['POST', '/api/assistant/goal', { goal_type: 'deposit' }],
  ['PATCH', '/api/user/profile', { nickname: '安娜', is_register: true }],
] as const)(
  '%s %s is told by somebody new, who is asked no more at the next sign-in',
  async (method, path, body) => {
    const anna = await server.aPerson()
    const isNew = async () => {
      const { data } = await post('/api/sso', { token: await vouchFor('carrier', anna.phone) })
      const [byCarrier] = (data as { user_infos: { is_new: boolean }[] }).user_infos
      return [(await byPhone(anna.phone))[0]?.IsNew, byCarrier?.is_new]
    }
    expect(await isNew()).toEqual([true, true])
    const [{ Token: token } = { Token: '' }] = await byPhone(anna.phone)
    expect((await server.call(method, path, { token, body })).code).toBe(200)
    expect(await isNew()).toEqual([false, false])
  },
)

test('a number is bound by a code for binding, and by no other', async () => {
  const phone = '+8613711110000'
  const { Token: token } = await byWechat('wx-binds')
  const { data: loginCode } = await post('/sms/login/send', { to: phone })
  const body = { Phone: phone, PhoneCode: loginCode }
  expect((await server.call('PATCH', '/user/bind', { token, body })).code).toBe(400)
  for (const number of [phone, '+8613711110001']) {
    expect((await bind(token, number)).code).toBe(200)
    const { data } = await server.call('GET', '/api/user/profile', { token })
    expect(data).toMatchObject({ me: { phone: number.slice(3) } })
  }
})

test('of several accounts of a number the chosen one signs in, and only then ends its older sign-in', async () => {
  const old = await server.aPerson('+8613711112222')
  const wechat = await byWechat('wx-second')
  expect((await bind(wechat.Token, old.phone)).code).toBe(200)

  const accounts = await byPhone(old.phone)
  expect(accounts.map(({ ID }) => ID)).toEqual([wechat.ID, old.id])
  const [first, second] = accounts as [Account, Account]
  const choose = (id: number, token: string, phone = old.phone) =>
    post('/login/phone/token', { UserID: id, Phone: phone }, token)
  expect(await opensBook(second.Token)).toBe(false)
  expect((await choose(first.ID, second.Token)).code).toBe(400)
  expect((await choose(second.ID, second.Token, '+8613711110009')).code).toBe(400)
  expect(await opensBook(old.token)).toBe(true)

  // Asked twice, because the first answer got lost.
  for (let times = 0; times < 2; times += 1) expect((await choose(second.ID, second.Token)).code).toBe(200)
  expect([await opensBook(second.Token), await opensBook(old.token), await opensBook(wechat.Token)]).toEqual([
    true,
    false,
    true,
  ])
  expect((await post('/logout', {}, second.Token)).code).toBe(200)
  expect(await opensBook(second.Token)).toBe(false)
  expect((await choose(second.ID, second.Token)).code).toBe(400)
})

test('a choice that waits ends with the number that it was for', async () => {
  const [old, next] = ['+8613711115551', '+8613711115552']
  const anna = await server.aPerson(old)
  await bind((await byWechat('wx-third')).Token, old)
  // Whoever has the old card.
  const { Token } = (await byPhone(old)).find(({ ID }) => ID === anna.id) as Account
  expect((await bind(anna.token, next)).code).toBe(200)
  for (const Phone of [old, next])
    expect((await post('/login/phone/token', { UserID: anna.id, Phone }, Token)).code).toBe(400)
  expect(await opensBook(anna.token)).toBe(true)
})

test('whoever has signed out, or in elsewhere, is signed in by nothing that the phone still knows', async () => {
  const phone = '+8613711115553'
  const wechat = await byWechat('wx-borrows')
  const signInOn = async (device: string) => {
    const { data: PhoneCode } = await post(`/sms/login/send?deviceid=${device}`, { to: phone })
    const call = { body: { Phone: phone, PhoneCode }, headers: { 'X-Request-ID': device } }
    const again = () => server.call('POST', `/login/phone?deviceid=${device}`, call)
    return { accounts: (await again()).data as Account[], again }
  }
  const borrowed = await signInOn('borrowed')
  expect((await borrowed.again()).code).toBe(200)
  const own = await signInOn('own')
  expect((await borrowed.again()).code).toBe(400)
  await post('/logout', {}, own.accounts[0]?.Token)
  expect((await own.again()).code).toBe(400)
  const last = await signInOn('last')
  await server.call('DELETE', '/api/user', { token: last.accounts[0]?.Token ?? '' })
  expect((await last.again()).code).toBe(400)

  await signInOn('own')
  await bind(wechat.Token, phone)
  const [chosen, other] = (await signInOn('borrowed')).accounts as [Account, Account]
  const choose = ({ ID, Token }: Account) =>
    post('/login/phone/token', { UserID: ID, Phone: phone }, Token).then(({ code }) => code)
  expect([await choose(chosen), (await post('/logout', {}, chosen.Token)).code]).toEqual([200, 200])
  expect(await choose(other)).toBe(400)
})

test('whoever signs in to another account of the number by another app keeps nobody from choosing', async () => {
  const anna = await server.aPerson('+8613711115554')
  await bind((await byWechat('wx-former')).Token, anna.phone)
  const { Token } = (await byPhone(anna.phone)).find(({ ID }) => ID === anna.id) as Account
  for (let times = 0; times < 2; times += 1) {
    const former = await byWechat('wx-former')
    await post('/logout', {}, former.Token)
  }
  expect((await post('/login/phone/token', { UserID: anna.id, Phone: anna.phone }, Token)).code).toBe(200)
})

test('somebody else who has an account under the number takes neither its owner nor what the owner may do', async () => {
  const phone = '+8613711115555'
  const own = 'the phone of the owner'
  const byCarrier = async () => {
    const { data } = await post(`/api/sso?deviceid=${own}`, { token: await vouchFor('carrier', phone) })
    return (data as { user_infos: { token: string; user_id: string }[] }).user_infos[0]
  }
  /** By the number, on the phone of its owner. */
  const choose = async (UserID: number) => {
    const { data: PhoneCode } = await post(`/sms/login/send?deviceid=${own}`, { to: phone })
    const { data } = await post(`/login/phone?deviceid=${own}`, { Phone: phone, PhoneCode })
    const { Token = '' } = (data as Account[]).find(({ ID }) => ID === UserID) ?? {}
    await post(`/login/phone/token?deviceid=${own}`, { UserID, Phone: phone }, Token)
    return Token
  }
  const anna = await byCarrier()
  const { Token, ID } = await byWechat('wx-stranger')
  await bind(Token, phone)
  await choose(ID)
  const token = await choose(Number(anna?.user_id))
  const stranger = await byWechat('wx-stranger')
  const matchWrongly = async (token: string) => (await post('/api/match', { code: '1' }, token)).msg
  for (let times = 0; times < 10; times += 1) await matchWrongly(stranger.Token)
  expect(await matchWrongly(stranger.Token)).toMatch('次数过多')
  expect(await matchWrongly(token)).toMatch('不存在')
  expect(await byCarrier()).toMatchObject({ user_id: anna?.user_id, is_casual: false })
})

test("the carrier's word signs in the account used last; a new device is confirmed first", async () => {
  const phone = '+8613711113333'
  const byCarrier = async (deviceid: string) => {
    const token = await vouchFor('carrier', phone)
    const { data } = await post(`/api/sso?deviceid=${deviceid}`, { token, biz: 'fenmo' })
    return (data as { user_infos: { token: string; user_id: string; is_casual: boolean }[] }).user_infos
  }
  const [made] = await byCarrier('d1')
  expect(made).toMatchObject({ is_new: true, is_casual: false })
  const { Token: token, ID: id } = await byWechat('wx-carrier')
  await bind(token, phone)

  const accounts = await byCarrier('d2')
  expect(accounts).toMatchObject([{ user_id: String(id), is_casual: true }, { token: '' }])
  const waiting = accounts[0]?.token ?? ''
  expect([await opensBook(waiting), await opensBook(token)]).toEqual([false, true])
  expect((await post('/api/user/checktoken', { user_id: made?.user_id }, waiting)).code).toBe(400)
  expect((await post('/api/user/checktoken?deviceid=d2', { user_id: `${id}` }, waiting)).code).toBe(200)
  expect([await opensBook(waiting), await opensBook(token), await opensBook(made?.token ?? '')]).toEqual([
    true,
    false,
    true,
  ])
  expect(await byCarrier('d2')).toMatchObject([{ is_casual: false }, {}])
})

test('however often somebody signs in, only the last sign-ins are kept', async () => {
  let account = await byWechat('wx-again')
  for (let times = 0; times < 25; times += 1) account = await byWechat('wx-again')
  const kept = server.services.db.selectFrom('session').select('token_hash').where('user_id', '=', account.ID)
  expect(await kept.execute()).toHaveLength(20)
  expect(await opensBook(account.Token)).toBe(true)
})

test('of ever new phones, and of sign-ins that are never confirmed, only the last are kept', async () => {
  const { db, keys } = server.services
  const { id: userId } = await server.aPerson()
  await server.api.change(async (change) => {
    const signInOn = (deviceId: string) => startSession(change, keys, { userId, kind: 'phone', deviceId })
    for (let phone = 0; phone < 150; phone += 1) {
      await signInOn('the usual one')
      await signInOn(`phone ${phone}`)
    }
    for (let times = 0; times < 25; times += 1) await startWaiting(change, keys, userId, 'device')
  })
  const known = await db
    .selectFrom('known_device')
    .select('device_id')
    .where('user_id', '=', userId)
    .execute()
  expect([known.length, known[0]?.device_id]).toEqual([100, expect.stringMatching('phone')])
  expect(known).toContainEqual({ device_id: 'the usual one' })
  const waiting = db.selectFrom('waiting_session').select('user_id').where('user_id', '=', userId)
  expect(await waiting.execute()).toHaveLength(20)
})

test('nobody vouches for anybody on a server for the public', async () => {
  const open = await startTestServer({ hasStandIns: false })
  const body = { company: 'wechat', subject: 'wx-anna' }
  expect((await open.call('POST', '/stand-in/vouch', { body })).code).toBe(404)
  await open.stop()
})
