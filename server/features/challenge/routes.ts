import { z } from 'zod'
import { makeUpVideosNeeded } from '../../../shared/checkInTable'
import { CheckInStatus, CheckInTaskType } from '../../../shared/records/challenge'
import type { Api, Call } from '../../core/Api'
import type { Change } from '../../core/database'
import { today } from '../../core/moments'
import { Refusal } from '../../core/Refusal'
import { noteVideo } from '../welfare/noteVideo'
import { challengeLength, dayOf, lastDayOf, makeUpTimes, shownChallenge, statusOf } from './rules'
import { challengeDays, challengeOf, noteProgress, requireChallenge } from './store'

const wrongDay = '这一天不在挑战里'
const dayNumber = z.int(wrongDay).min(1, wrongDay).max(challengeLength, wrongDay)
const receipt = z.object({ challenge_id: z.int(), numbers: z.array(dayNumber).max(challengeLength) })

const isOver = () => new Refusal('挑战已结束')

/** What a person does every day for a year, and what makes up for a missed one. */
export function challengeRoutes(api: Api): void {
  const { settingsFile } = api.services
  const path = '/api/user/member/challenge'

  api.on('GET', `${path}/yearly`, {}, ({ caller }) =>
    api.change(async (change) => {
      const challenge = await challengeOf(change, caller.id)
      const days = await challengeDays(change, challenge)
      return shownChallenge(challenge, days, today(), settingsFile.read().habitChallenge.reward)
    }),
  )

  api.on('PUT', `${path}/:id{[0-9]+}/task/:type`, {}, (call) =>
    api.once(call, async (change) => {
      const challenge = await requireChallenge(change, call.caller.id, Number(call.param('id')))
      // A bill tells by itself that it was entered.
      if (call.param('type') !== CheckInTaskType.checkIn.value) throw new Refusal('这个任务不能直接完成')
      if (today() > lastDayOf(challenge)) throw isOver()
      await noteProgress(change, call.caller.id, today(), { has_check_in: 1 })
      return {}
    }),
  )

  api.on('POST', `${path}/receive`, { body: receipt }, (call) =>
    api.once(call, async (change) => {
      const challenge = await requireChallenge(change, call.caller.id, call.body.challenge_id)
      const days = await challengeDays(change, challenge)
      for (const day of call.body.numbers.map((number) => dayOf(challenge, number))) {
        if (statusOf(days.get(day)) === CheckInStatus.uncompleted)
          throw new Refusal('当天的任务还没有完成哦~')
        await noteProgress(change, call.caller.id, day, { is_received: 1 })
      }
      return {}
    }),
  )

  /** A missed day that a call names; nothing for one that is done by now. */
  async function missedDay(change: Change, call: Call<undefined, undefined>) {
    const challenge = await requireChallenge(change, call.caller.id, Number(call.param('id')))
    const number = dayNumber.safeParse(Number(call.param('number')))
    if (!number.success) throw new Refusal(wrongDay)
    const day = dayOf(challenge, number.data)
    if (day >= today()) throw new Refusal('只能补签已经过去的日子哦~')
    const days = await challengeDays(change, challenge)
    if (statusOf(days.get(day)) !== CheckInStatus.uncompleted) return null
    const { videos = 0 } = days.get(day) ?? {}
    return { challenge, day, days, videos, hasVideos: videos >= makeUpVideosNeeded(makeUpTimes(days)) }
  }

  api.on('PUT', `${path}/:id{[0-9]+}/video/:number`, {}, (call) =>
    api.once(call, async (change) => {
      const missed = await missedDay(change, call)
      if (!missed || missed.hasVideos) return {}
      if (today() > lastDayOf(missed.challenge)) throw isOver()
      await noteVideo(change, settingsFile.read().cashPool, call.caller.id)
      await noteProgress(change, call.caller.id, missed.day, { videos: missed.videos + 1 })
      return {}
    }),
  )

  /** Also after the end, when the video was watched in time. */
  api.on('PUT', `${path}/:id{[0-9]+}/number/:number`, {}, (call) =>
    api.once(call, async (change) => {
      const missed = await missedDay(change, call)
      if (!missed) return {}
      if (!missed.hasVideos) throw new Refusal('看完视频才能补签哦~')
      await noteProgress(change, call.caller.id, missed.day, { is_made_up: 1 })
      return {}
    }),
  )
}
