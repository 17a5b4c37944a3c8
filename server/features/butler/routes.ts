import { z } from 'zod'
import { characterCount, longestCharacter } from '../../../shared/characters'
import {
  ButlerPhase,
  customCharacterId,
  longestButlerName,
  longestCharacterDescription,
} from '../../../shared/records/butler'
import { TMMessageBodyType } from '../../../shared/records/message'
import type { Api, Call } from '../../core/Api'
import { longestAddress, type Stored } from '../../core/addresses'
import { bookOf, requirePair } from '../../core/book'
import type { Change } from '../../core/database'
import { Refusal } from '../../core/Refusal'
import type { Butler } from '../../core/schema'
import type { ButlerSettings } from '../../core/settingsFile/butlerSettings'
import { withoutUnseen } from '../account/rules'
import { greet } from '../chat/butlerNews'
import { forgetOccasions, silence } from '../chat/occasions'
import { requireHatched } from '../chat/tellButler'
import { lightPictures } from '../file/lightPictures'
import { noteVideo } from '../welfare/noteVideo'
import { eggCracks, meterRises } from './actions'
import { afterReward, allTasks, dotsOf, phaseOf, taskStatus, tasksOfPhase } from './rules'
import { shownButler } from './shownButler'
import {
  adopt,
  butlerChanged,
  butlerOf,
  noteProgress,
  progressOf,
  saveNickname,
  tellDots,
  tellPair,
  updateButler,
} from './store'

const textUpTo = (longest: number, problem: string) =>
  z
    .string(problem)
    .max(longest * longestCharacter, { error: problem, abort: true })
    .refine((text) => characterCount(text) <= longest, problem)

const name = textUpTo(longestButlerName, `称呼不能超过${longestButlerName}个字`)
  .overwrite(withoutUnseen)
  .trim()
  .min(1, '称呼不能为空哦~')
const description = textUpTo(
  longestCharacterDescription,
  `人设描述不能超过${longestCharacterDescription}个字`,
)

function checkedName(text: unknown): string {
  const checked = name.safeParse(text)
  if (!checked.success) throw new Refusal(checked.error.issues[0]?.message ?? '称呼不正确')
  return checked.data
}

const id = z.int('内容不正确')
const wrongPicture = '图片地址不正确'

const profile = z.object({
  keeper_name: name.optional(),
  nicknames: z
    .array(z.object({ user_id: id, nickname: z.unknown() }))
    .max(10)
    .optional(),
  character_id: id.optional(),
  character_desc: description.optional(),
  character_list: z
    .array(z.object({ character_id: id, character_desc: description }))
    .max(100)
    .optional(),
  relationship_id: id.optional(),
  avatar: z.string(wrongPicture).max(longestAddress, wrongPicture).optional(),
  reply: z.boolean().optional(),
  chatter: z.boolean().optional(),
})

type Profile = z.infer<typeof profile>

/** Nothing but what the call names changes. An app that doesn't know better names 0. */
function changedValues(
  butler: Butler,
  body: Profile,
  { personalities, relationships }: ButlerSettings,
  stored: Stored,
): Partial<Butler> {
  const { character_id = 0, relationship_id = 0 } = body
  if (![0, customCharacterId, ...personalities.map(({ id }) => id)].includes(character_id))
    throw new Refusal('没有这个人设')
  if (![0, ...relationships.map(({ id }) => id)].includes(relationship_id)) throw new Refusal('没有这种关系')
  const avatar = body.avatar && stored(body.avatar, butler.avatar)
  if (avatar === '') throw new Refusal(wrongPicture)
  const isCustom = (body.character_id ?? butler.character_id) === customCharacterId
  const listed = body.character_list?.find((one) => one.character_id === customCharacterId)?.character_desc
  const own_character = (isCustom ? body.character_desc : undefined) ?? listed
  return {
    ...(body.keeper_name !== undefined && { name: body.keeper_name }),
    ...(avatar !== undefined && { avatar }),
    ...(body.reply !== undefined && { is_answering: Number(body.reply) }),
    ...(body.chatter !== undefined && { is_chatty: Number(body.chatter) }),
    ...(character_id && { character_id }),
    ...(relationship_id && { relationship_id }),
    ...(own_character !== undefined && { own_character }),
  }
}

/** Whom two people adopt as an egg, and look after together. */
export function butlerRoutes(api: Api): void {
  const { db, settingsFile } = api.services
  const light = lightPictures(api.services)
  const settings = () => settingsFile.read().butler

  async function requireButler(change: Change, { caller }: Pick<Call<unknown, unknown>, 'caller'>) {
    const book = await bookOf(change, caller.id)
    const butler = await butlerOf(change, book)
    if (!butler) throw new Refusal('还没有领养小管家哦~')
    return { book, butler }
  }

  /** A task that the butler needs in its phase. */
  async function requireTask(change: Change, call: Call<undefined, undefined>) {
    const { butler } = await requireButler(change, call)
    const task = allTasks(settings()).find(({ id }) => id === Number(call.param('id')))
    if (!task) throw new Refusal('任务不存在')
    if (!tasksOfPhase(phaseOf(butler), settings()).some(({ id }) => id === task.id))
      throw new Refusal('小管家现在不需要这个任务啦~')
    const progress = await progressOf(change, butler.pair_id)
    const status = taskStatus(task, progress.get(task.id))
    if (status === 2) throw new Refusal('今天已经完成任务啦 明天再来噢')
    return { butler, task, progress, isDone: status === 1 }
  }

  api.on('GET', '/api/keeper', {}, async ({ caller, origin }) => {
    const book = await bookOf(db, caller.id)
    return shownButler(db, await butlerOf(db, book), book, settings(), origin)
  })

  api.on('POST', '/api/keeper', {}, (call) =>
    api.once(call, async (change, tell) => {
      const pair = requirePair(await bookOf(change, call.caller.id), '领养小管家')
      if (await adopt(change, pair.id, settings()))
        await tellPair(change, tell, pair.id, butlerChanged, { type: TMMessageBodyType.pickButler })
      return {
        title: '领养成功',
        description: '好好照顾这颗蛋，小管家很快就会和你们见面啦～',
        image: `${call.origin}/icons/butler/egg.svg`,
      }
    }),
  )

  api.on('PUT', '/api/keeper/break', {}, (call) =>
    api.once(call, async (change, tell) => {
      const { butler } = await requireButler(change, call)
      const phase = phaseOf(butler)
      if (phase === ButlerPhase.incubating) throw new Refusal('小管家还没准备好，再等等吧~')
      // Both may knock at the same moment.
      if (phase === ButlerPhase.hatched) return
      const hatched = await updateButler(change, butler, { is_hatched: 1, meters_at: Date.now() })
      await tellPair(change, tell, butler.pair_id, eggCracks, butlerChanged)
      await greet(change, tell, hatched)
    }),
  )

  api.on('PUT', '/api/keeper', { body: profile }, (call) =>
    api.once(call, async (change, tell) => {
      const { book, butler } = await requireButler(change, call)
      const values = changedValues(butler, call.body, settings(), light(call))
      if (Object.keys(values).length) await updateButler(change, butler, values)
      if (call.body.reply) await forgetOccasions(change, butler.pair_id, silence)
      for (const { user_id, nickname } of call.body.nicknames ?? [])
        if (user_id === book.userId || user_id === book.partner?.id)
          await saveNickname(change, butler, user_id, checkedName(nickname))
      await tellPair(change, tell, butler.pair_id, butlerChanged)
    }),
  )

  /** By a tap in the chat. */
  api.on('PUT', '/api/keeper/character/set/:id{-?[0-9]+}', {}, (call) =>
    api.once(call, async (change, tell) => {
      const { butler } = await requireHatched(change, call.caller.id)
      const character_id = Number(call.param('id'))
      if (!settings().personalities.some(({ id }) => id === character_id)) throw new Refusal('没有这个人设')
      await updateButler(change, butler, { character_id })
      await tellPair(change, tell, butler.pair_id, butlerChanged)
    }),
  )

  api.on('GET', '/api/keeper/dot', {}, async ({ caller }) =>
    dotsOf(await butlerOf(db, await bookOf(db, caller.id)), settings()),
  )

  /** Somebody has watched a video to its end. */
  api.on('PUT', '/api/keeper/task/:id', {}, (call) =>
    api.once(call, async (change, tell) => {
      const { butler, task, isDone } = await requireTask(change, call)
      if (task.asksFor !== 'watch') throw new Refusal('记账才能完成这个任务哦~')
      // Both may have watched one at the same moment, and the reward waits.
      if (isDone) return
      await noteVideo(change, settingsFile.read().cashPool, call.caller.id)
      await noteProgress(change, butler, task, { done: 1 })
      await tellPair(change, tell, butler.pair_id, butlerChanged)
    }),
  )

  api.on('GET', '/api/keeper/task/reward/:id', {}, (call) =>
    api.once(call, async (change, tell) => {
      const { butler, task, progress, isDone } = await requireTask(change, call)
      if (!isDone) throw new Refusal('完成任务才能领取奖励哦~')
      await noteProgress(change, butler, task, {
        done: progress.get(task.id)?.done ?? task.limit,
        is_paid: 1,
      })
      const rewarded = await updateButler(change, butler, afterReward(butler, task, settings()))
      await tellPair(change, tell, butler.pair_id, butlerChanged)
      if (task.type === 'hatch') return
      await tellPair(change, tell, butler.pair_id, meterRises(task.type, task.gain))
      await tellDots(change, tell, rewarded, settings())
    }),
  )
}
