import { z } from 'zod'
import { parseLocalDateTime } from '../../../shared/dates'
import { TMMessageBodyType } from '../../../shared/records/message'
import type { Api } from '../../core/Api'
import { hasAttemptsLeft, recordAttempt } from '../../core/attempts'
import { type Book, bookOf } from '../../core/book'
import { Refusal } from '../../core/Refusal'
import type { User } from '../../core/schema'
import { isBirthday, isPhone, nicknameProblem } from './rules'
import { createSmsCode, findOrCreateUser, startSession, takeSmsCode } from './store'

const phone = z.string('请输入正确手机号').refine(isPhone, '请输入正确手机号')

const profileChange = z.object({
  nickname: z
    .string('昵称不可为空')
    .superRefine((nickname, context) => {
      const problem = nicknameProblem(nickname)
      if (problem) context.addIssue({ code: 'custom', message: problem })
    })
    .optional(),
  avatar: z.url({ protocol: /^https?$/, error: '头像地址不正确' }).optional(),
  gender: z.union([z.literal(0), z.literal(1), z.literal(2)], '性别不正确').optional(),
  birthday: z.string('生日不正确').refine(isBirthday, '生日不正确').optional(),
  is_register: z.boolean().optional(),
})

export function accountRoutes(api: Api): void {
  const { db, keys, live, debug, log } = api.services

  api.open('POST', '/sms/login/send', { body: z.object({ to: phone }) }, async ({ body }) => {
    if (!(await hasAttemptsLeft(db, 'sms', body.to))) throw new Refusal('验证码发送过于频繁，请10分钟后再试')
    await recordAttempt(db, 'sms', body.to)
    const code = await createSmsCode(db, keys, body.to)
    if (!debug) return null
    log(`验证码 ${body.to}: ${code}`)
    return code
  })

  const login = z.object({ Phone: phone, PhoneCode: z.string('请输入验证码') })
  api.open('POST', '/login/phone', { body: login }, async ({ body }) => {
    if (!(await takeSmsCode(db, keys, body.Phone, body.PhoneCode))) throw new Refusal('验证码错误或已过期')
    const { user, token, ended } = await api.change(async (change) => {
      const user = await findOrCreateUser(change, body.Phone)
      return { user, ...(await startSession(change, keys, user.id)) }
    })
    for (const tokenHash of ended) live.endStreamsOf(tokenHash, { type: TMMessageBodyType.state })
    return [
      {
        Token: token,
        Avatar: user.avatar,
        IsNew: user.is_registered === 0,
        ID: user.id,
        Nickname: user.nickname,
        CreatedAt: user.registered_at,
      },
    ]
  })

  api.on('GET', '/api/user/profile', {}, async ({ caller }) => {
    const { pair, partner } = await bookOf(db, caller.id)
    return {
      me: { ...publicProfile(caller), phone: caller.phone.slice(3), match_code: caller.match_code },
      // A key without a value would count as a partner.
      ...(partner && { ta: publicProfile(partner) }),
      ...(pair && {
        match: { id: pair.id, created_at: pair.started_at, created_at_timestamp: secondsOf(pair.started_at) },
      }),
    }
  })

  api.on('PATCH', '/api/user/profile', { body: profileChange }, async ({ caller, body }) => {
    const { is_register, ...sent } = body
    const changed = { ...sent, ...(is_register && { is_registered: 1 }) }
    if (Object.keys(changed).length === 0) return null
    await api.change(async (change, tell) => {
      await change.updateTable('user').set(changed).where('id', '=', caller.id).execute()
      const { partner }: Book = await bookOf(change, caller.id)
      if (partner) await tell(partner.id, { type: TMMessageBodyType.state })
    })
    return null
  })
}

function secondsOf(time: string): number {
  return Math.floor((parseLocalDateTime(time)?.getTime() ?? 0) / 1000)
}

/** What the partner may know too. */
function publicProfile(user: User) {
  return {
    id: user.id,
    nickname: user.nickname,
    avatar: user.avatar,
    gender: user.gender,
    birthday: user.birthday,
    login_type: '手机号登录',
    registered_at: user.registered_at,
    is_virtual: false,
    is_expired: false,
    virtual_bound: false,
    show_ocr: false,
    new_home_page: true,
    is_open_challenge: false,
  }
}
