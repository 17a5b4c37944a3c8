/*
 * Registers the routes by which somebody signs in, changes the bound phone number or signs out,
 * and leaves storage to the store and sessions modules. A sign-in first proves who asks, by an SMS
 * code or by what an outside company vouches for, and then looks up or creates the account inside
 * one database change. That change ends either in a real session or in a waiting token, which a
 * second call must confirm. Waiting tokens carry a reason, 'choice' or 'device', and the
 * confirming route has to name the same one.
 */
import { z } from 'zod'
import { TMMessageBodyType } from '../../../shared/records/message'
import { fittingNickname } from '../../../shared/records/user'
import type { Api, Call } from '../../core/Api'
import { shownAddress } from '../../core/addresses'
import { withNeighbours } from '../../core/addressOf'
import { countAttempt, hasAttemptsLeft, recordAttempt } from '../../core/attempts'
import type { Change } from '../../core/database'
import { Refusal } from '../../core/Refusal'
import type { User } from '../../core/schema'
import { userOfBindingRequest } from '../welfare/accountBinding'
import { guardFromGuesses, wrongCode } from './guessedCodes'
import type { OutsideCompanies } from './OutsideCompanies'
import { isPhone, nicknameProblem, withoutUnseen } from './rules'
import { confirmSession, endSession, isKnownDevice, isOwnPhone, startSession, startWaiting } from './sessions'
import {
  type CodeOwner,
  createSmsCode,
  createUser,
  findOrCreateUser,
  setPhone,
  takeSmsCode,
  usersOf,
} from './store'

const phone = z.string('请输入正确手机号').refine(isPhone, '请输入正确手机号')
const phoneWithCode = z.object({ Phone: phone, PhoneCode: z.string('请输入验证码') })
const fromDevice = z.object({ deviceid: z.string().max(64).default('') })
const userId = z.coerce.number().int()

/** A company's one-time code, under the name that it gives it. */
const outsideLogin = z
  .object({ Authcode: z.string().optional(), Accesstoken: z.string().optional() })
  .transform(({ Authcode, Accesstoken }) => Authcode ?? Accesstoken ?? '')

const outsidePerson = z.object({
  company: z.enum(['wechat', 'qq', 'apple', 'alipay', 'carrier']),
  subject: z.string().min(1).max(64),
  nickname: z.string().max(64).default(''),
  /** Which the app has brought to the company. */
  request: z.string().default(''),
})

/**
 * A code counts only for the same purpose, number and device together, so one that was asked for
 * to bind a number doesn't open a login, and sending and checking must both build the owner here.
 */
const ownerOf = (
  purpose: CodeOwner['purpose'],
  phone: string,
  { deviceid }: z.infer<typeof fromDevice>,
): CodeOwner => ({ purpose, phone, device_id: deviceid })

type Started = Awaited<ReturnType<typeof startSession>>

/**
 * The token is handed in separately because it may belong to a started session or to one that
 * still waits to be chosen.
 */
const accountOf = (user: User, token: string, origin: string) => ({
  Token: token,
  Avatar: shownAddress(user.avatar, origin),
  IsNew: user.is_registered === 0,
  ID: user.id,
  Nickname: user.nickname,
  CreatedAt: user.registered_at,
})

export function signInRoutes(api: Api, companies: OutsideCompanies): void {
  const { db, keys, connections, hasStandIns, log } = api.services

  const tooOften = (when: string) => new Refusal(`验证码发送过于频繁，请${when}再试`)

  // Counting and creating share one transaction: a refusal by a later limit rolls back what was
  // written before it, and the earlier code stays valid.
  async function sendCode(owner: CodeOwner, address: string | null): Promise<string | null> {
    const { phone, device_id } = owner
    const code = await db.transaction().execute(async (change) => {
      await countAttempt(change, 'sms', `${phone} ${device_id}`, tooOften('10分钟后'))
      // Strangers can't use up what the owner's own phone may ask for, also from the same network.
      const isOwn =
        (await isOwnPhone(change, owner)) && (await hasAttemptsLeft(change, 'sms-to-own-phones', phone))
      // An own phone spends its own allowance and skips the address limits. Once that allowance is
      // gone it is treated like any other phone and falls through to them.
      if (isOwn) await recordAttempt(change, 'sms-to-own-phones', phone)
      else if (address) {
        // Three limits follow from here: the whole network, this address with this number, and the
        // network with this number. Each has its own name, so they don't add up in one counter.
        const network = withNeighbours(address)
        await countAttempt(change, 'sms-from-address', network, tooOften('1分钟后'))
        // Neighbours would soon use up what a new phone of the owner may ask for at home.
        await countAttempt(change, 'sms-from-address-to-number', `${address} ${phone}`, tooOften('明天'))
        // Where the network is the address itself, this would only repeat the count just made.
        if (network !== address)
          await countAttempt(change, 'sms-from-neighbours-to-number', `${network} ${phone}`, tooOften('明天'))
      }
      return createSmsCode(change, keys, owner)
    })
    if (!hasStandIns) return null
    log(`验证码 ${phone}: ${code}`)
    return code
  }

  /** Whoever gives no name to the call has one try. */
  async function checkCode(
    owner: CodeOwner,
    code: string,
    { request, address }: Pick<Call<unknown, unknown>, 'request' | 'address'>,
  ): Promise<void> {
    // The store marks a used code with this id, so a call repeated under the same id can pass
    // again while the code has tries left. A random id never matches an earlier one. It runs on db
    // and outside the later change, so a refusal there doesn't give the try back.
    const right = await takeSmsCode(db, keys, owner, code, request.id || crypto.randomUUID())
    // Told of right and wrong codes alike, and before the refusal below, which would otherwise
    // skip it.
    await guardFromGuesses(db, owner, address, right)
    if (!right) throw wrongCode
  }

  /** After the commit, the device that was signed in before hears that it no longer is. */
  async function signIn<Reply>(
    start: (change: Change) => Promise<{ reply: Reply; started: Started | null }>,
  ): Promise<Reply> {
    // Sockets are closed only once this has resolved; if the change fails, nobody is signed out. A
    // null `started` means that only waiting tokens were given, so no session has ended.
    const { reply, started } = await api.change(start)
    for (const hash of started?.ended ?? []) connections.signOut(hash)
    return reply
  }

  const number = { body: z.object({ to: phone }), query: fromDevice }
  api.open('POST', '/sms/login/send', number, ({ body, query, address }) =>
    sendCode(ownerOf('login', body.to, query), address),
  )
  api.on('POST', '/sms/bind/send', number, ({ body, query, address }) =>
    sendCode(ownerOf('bind', body.to, query), address),
  )

  const withCode = { body: phoneWithCode, query: fromDevice }
  api.on('PATCH', '/user/bind', withCode, async (call) => {
    const { caller, body, query } = call
    // Checked before the change begins: if setPhone then refuses, because too many accounts have
    // the number, the code is spent all the same.
    await checkCode(ownerOf('bind', body.Phone, query), body.PhoneCode, call)
    await api.change(async (change, tell) => {
      await setPhone(change, caller.id, body.Phone)
      // The phone may never get this answer.
      await tell(caller.id, { type: TMMessageBodyType.state })
    })
    return null
  })

  // The number of accounts under the phone decides: none creates one, one starts a session, and
  // several give a list without a session. With three accounts the app gets three waiting tokens,
  // and shows one of them to the next route. The reply is a list in each case.
  api.open('POST', '/login/phone', withCode, async (call) => {
    const { body, query, origin } = call
    await checkCode(ownerOf('login', body.Phone, query), body.PhoneCode, call)
    return signIn(async (change) => {
      // The device id only affects the order: accounts that have signed in on this device come
      // first.
      const users = await usersOf(change, 'phone', body.Phone, query.deviceid)
      if (users.length > 1) {
        const accounts = []
        for (const user of users)
          accounts.push(accountOf(user, await startWaiting(change, keys, user.id, 'choice'), origin))
        return { reply: accounts, started: null }
      }
      const user = users[0] ?? (await findOrCreateUser(change, body.Phone))
      const from = { userId: user.id, kind: 'phone', deviceId: query.deviceid } as const
      const started = await startSession(change, keys, from)
      return { reply: [accountOf(user, started.token, origin)], started }
    })
  })

  const choice = z.object({ UserID: userId, Phone: phone })
  api.open('POST', '/login/phone/token', { body: choice, query: fromDevice }, ({ body, query, token }) =>
    signIn(async (change) => {
      // Looked up anew, since the chosen account may have moved to another number after the list
      // was given. The order doesn't matter here, so no device is passed.
      const isOfNumber = (await usersOf(change, 'phone', body.Phone)).some(({ id }) => id === body.UserID)
      const from = { userId: body.UserID, kind: 'phone', deviceId: query.deviceid } as const
      const started = isOfNumber && (await confirmSession(change, keys, from, 'choice', token))
      if (!started) throw new Refusal('登录已失效，请重新获取验证码')
      return { reply: null, started }
    }),
  )

  for (const kind of ['wechat', 'qq', 'apple'] as const) {
    api.open(
      'POST',
      `/login/${kind}`,
      { body: outsideLogin, query: fromDevice },
      ({ body, query, origin }) => {
        const person = companies.personOf(kind, body)
        if (!person) throw new Refusal('授权已失效，请重新登录')
        return signIn(async (change) => {
          const [known] = await usersOf(change, kind, person.subject)
          // Invisible characters go first, so that trimming and fitting work on what can be seen.
          const told = fittingNickname(withoutUnseen(person.nickname).trim())
          // A name from outside that breaks the rules doesn't stop the sign-in; a plain one takes
          // its place. It is used only for a new account, and a known one keeps its nickname.
          const nickname = nicknameProblem(told) ? '啾友' : told
          const user = known ?? (await createUser(change, { kind, subject: person.subject, nickname }))
          const from = { userId: user.id, kind, deviceId: query.deviceid }
          const started = await startSession(change, keys, from)
          return { reply: accountOf(user, started.token, origin), started }
        })
      },
    )
  }

  /**
   * Only one account gets a token, as no choice is offered here: that of this phone, whatever somebody else who has one
   * under the same number uses, or the one that was used last.
   */
  api.open('POST', '/api/sso', { body: z.object({ token: z.string() }), query: fromDevice }, (call) => {
    const person = companies.personOf('carrier', call.body.token)
    if (!person) throw new Refusal('一键登录已失效，请重试')
    const deviceId = call.query.deviceid
    return signIn(async (change) => {
      const known = await usersOf(change, 'phone', person.subject, deviceId)
      const first = known[0] ?? (await findOrCreateUser(change, person.subject))
      // True only if the number had accounts before and the first of them is not known on this
      // device. An account created just now is never casual.
      const isCasual = known.length > 0 && !(await isKnownDevice(change, first.id, deviceId))
      const from = { userId: first.id, kind: 'phone', deviceId } as const
      const started = isCasual ? null : await startSession(change, keys, from)
      // A casual sign-in gets a token that waits for 'device', which /api/user/checktoken turns
      // into a session.
      const token = started?.token ?? (await startWaiting(change, keys, first.id, 'device'))
      // With none known the list is just the new account; with a and b known it is a, b again,
      // since `first` is then a. Only index 0 carries a token.
      const accounts = [first, ...known.slice(1)].map((user, index) => ({
        token: index === 0 ? token : '',
        is_new: user.is_registered === 0,
        created_at: user.registered_at,
        user_id: String(user.id),
        nickname: user.nickname,
        avatar: shownAddress(user.avatar, call.origin),
        is_casual: index === 0 && isCasual,
      }))
      // Leaves out the three characters of +86 that stored numbers begin with.
      return { reply: { user_infos: accounts, phone: person.subject.slice(3) }, started }
    })
  })

  const confirmation = { body: z.object({ user_id: userId }), query: fromDevice }
  // Second half of a casual sign-in. No number is checked again; the waiting token has to fit the
  // account, and setPhone deletes waiting sessions when the number changes.
  api.open('POST', '/api/user/checktoken', confirmation, ({ body, query, token }) =>
    signIn(async (change) => {
      const from = { userId: body.user_id, kind: 'phone', deviceId: query.deviceid } as const
      const started = await confirmSession(change, keys, from, 'device', token)
      if (!started) throw new Refusal('登录已失效，请重新登录')
      return { reply: null, started }
    }),
  )

  /** Also for a sign-in that has ended already. */
  api.open('POST', '/logout', {}, async ({ token }) => {
    const hash = keys.hash(token)
    await endSession(db, hash)
    connections.signOut(hash)
    return null
  })

  if (!hasStandIns) return
  /** Asked by the app's stand-ins for other apps and for the carrier's page. */
  api.open('POST', '/stand-in/vouch', { body: outsidePerson }, async ({ body: { request, ...person } }) => {
    // The carrier's subject is used directly as a phone number by /api/sso, so it has to have the
    // same form as a typed one.
    if (person.company === 'carrier' && !isPhone(person.subject)) throw new Refusal('请输入正确手机号')
    if (person.company !== 'alipay') return companies.vouchFor(person)
    // For this company the person is tied to the user who opened the binding request, so a request
    // that names no user is refused.
    const askedBy = userOfBindingRequest(keys, request)
    if (askedBy === null) throw new Refusal('授权请求已失效')
    return companies.vouchFor({ ...person, askedBy })
  })
}
