import { z } from 'zod'
import { longestCharacter } from '../../../shared/characters'
import { parseLocalDateTime } from '../../../shared/dates'
import { TMMessageBodyType } from '../../../shared/records/message'
import { longestNickname } from '../../../shared/records/user'
import type { Api } from '../../core/Api'
import { longestAddress } from '../../core/addresses'
import { bookOf, hasRealPartner } from '../../core/book'
import { clockAhead } from '../../core/moments'
import { Refusal } from '../../core/Refusal'
import { groupIdOf } from '../chat/store'
import { lightPictures } from '../file/lightPictures'
import { leavePool } from '../welfare/pool/store'
import { clearClosedAccounts, closeAccount } from './closeAccount'
import { myProfile, partnerProfile } from './profiles'
import { isBirthday, nicknameProblem } from './rules'

const profileChange = z.object({
  nickname: z
    .string('昵称不可为空')
    .max(longestNickname * longestCharacter, { error: '昵称最多6个字符', abort: true })
    .superRefine((nickname, context) => {
      const problem = nicknameProblem(nickname)
      if (problem) context.addIssue({ code: 'custom', message: problem })
    })
    .optional(),
  avatar: z
    .url({ protocol: /^https?$/, error: '头像地址不正确' })
    .max(longestAddress, '头像地址过长')
    .optional(),
  gender: z.union([z.literal(0), z.literal(1), z.literal(2)], '性别不正确').optional(),
  birthday: z.string('生日不正确').refine(isBirthday, '生日不正确').optional(),
  is_register: z.boolean().optional(),
})

export function accountRoutes(api: Api): void {
  const { db, connections, settingsFile, log } = api.services
  const light = lightPictures(api.services)

  const fromApp = z.object({ appv: z.string().max(40).optional() })
  api.on(
    'GET',
    '/api/user/profile',
    { query: fromApp },
    async ({ caller, query: { appv }, origin, token, phoneTime }) => {
      const phone = { app_version: appv || caller.app_version, clock_ahead: clockAhead(phoneTime) }
      if (phone.app_version !== caller.app_version || phone.clock_ahead !== caller.clock_ahead) {
        Object.assign(caller, phone)
        await db.updateTable('user').set(phone).where('id', '=', caller.id).execute()
      }
      const book = await bookOf(db, caller.id)
      const { pair, partner } = book
      return {
        me: { ...(await myProfile(api.services, caller, token, origin)), group_id: groupIdOf(pair) },
        // A key without a value would count as a partner.
        ...(partner && { ta: partnerProfile(partner, book, origin) }),
        ...(pair && {
          match: {
            id: pair.id,
            created_at: pair.started_at,
            created_at_timestamp: secondsOf(pair.started_at),
          },
        }),
      }
    },
  )

  api.on('PATCH', '/api/user/profile', { body: profileChange }, async (call) => {
    const { caller } = call
    const stored = light(call)
    const { is_register, avatar: address, ...sent } = call.body
    const avatar = address && stored(address, caller.avatar)
    if (avatar === '') throw new Refusal('头像地址不正确')
    const changed = {
      ...sent,
      ...(avatar && { avatar }),
      ...(is_register && { is_registered: 1 }),
    }
    if (Object.keys(changed).length === 0) return null
    await api.once(call, async (change, tell) => {
      await change.updateTable('user').set(changed).where('id', '=', caller.id).execute()
      const { partner } = await bookOf(change, caller.id)
      if (partner) await tell(partner.id, { type: TMMessageBodyType.state })
    })
    return null
  })

  let clearing = Promise.resolve()
  const justClosed: number[] = []
  /** Nobody waits for it. */
  const clearClosed = (closed?: number[]) => {
    clearing = clearing
      .then(() => clearClosedAccounts(api, closed))
      .catch((error) => log(`closed accounts leave something behind: ${error}`))
  }
  clearClosed()

  api.on('DELETE', '/api/user', {}, async ({ caller }) => {
    const ended = await api.change(async (change) => {
      if (hasRealPartner(await bookOf(change, caller.id))) throw new Refusal('请先解除匹配')
      await leavePool(change, settingsFile.read().cashPool, caller.id)
      return closeAccount(change, caller.id)
    })
    for (const tokenHash of ended) connections.signOut(tokenHash)
    justClosed.push(caller.id)
    clearClosed(justClosed)
    return null
  })
}

function secondsOf(time: string): number {
  return Math.floor((parseLocalDateTime(time)?.getTime() ?? 0) / 1000)
}
