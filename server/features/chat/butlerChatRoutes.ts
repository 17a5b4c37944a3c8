import { z } from 'zod'
import { CustomMessageType } from '../../../shared/records/chat'
import type { Api } from '../../core/Api'
import { bookOf } from '../../core/book'
import { billBody } from '../bill/billBody'
import { butlerOf } from '../butler/store'
import { removeObject } from '../file/store'
import { bubblesOf } from './questions'
import { hasScheduled, takeScheduled } from './scheduled'
import { requireHatched, tellButler } from './tellButler'
import { spokenForm, spokenSize, storeVoice } from './voiceFiles'

const longestText = 1000
const { lat, lng } = billBody.shape
const written = z.object({
  message: z
    .string('请输入有效内容~')
    .max(longestText, `一次最多发送${longestText}个字哦~`)
    .refine((text) => text.trim() !== '', '请输入有效内容~'),
  lat,
  lng,
})

/** What people write to their butler. Bills that they mention are booked with the message. */
export function butlerChatRoutes(api: Api): void {
  const { db, hasStandIns, filesFolder, settingsFile } = api.services

  api.on('POST', '/api/keeper/chat', { body: written }, (call) =>
    api.once(call, async (change, tell) => {
      const { message: words, ...position } = call.body
      // By it the app knows its own message, also when this answer gets lost.
      const attributes = { local_id: call.request.id }
      const told = { body: { text: words }, attributes, words, position, phoneTime: call.phoneTime }
      await tellButler(change, tell, call.caller.id, settingsFile.read().butler, told)
    }),
  )

  api.on('POST', '/api/keeper/speech', { body: spokenForm, ...spokenSize }, async (call) => {
    const { file, duration, words: said, ...position } = call.body
    await requireHatched(db, call.caller.id)
    // Nobody else waits for the disk.
    const key = await storeVoice(api.services, call, file)
    // The recording is counted by now.
    const request = { ...call.request, size: 0 }
    let kept: string | undefined
    try {
      kept = await api.once<string>({ ...call, request }, async (change, tell) => {
        // Nobody here understands speech. Where the microphone is played, the phone tells what was said.
        const words = hasStandIns ? said : ''
        const data = { url: `/files/${key}`, duration }
        const body = { kind: CustomMessageType.audio.value, data, isKeeper: false, words }
        const told = { body, words, position, phoneTime: call.phoneTime }
        await tellButler(change, tell, call.caller.id, settingsFile.read().butler, told)
        return key
      })
    } finally {
      // It isn't in the chat, or was there before.
      if (kept !== key) await removeObject(filesFolder, key)
    }
    return null
  })

  /** The app is in use. Its butler may have something to say, which the app fetches and posts. */
  api.on('POST', '/api/user/online', {}, async ({ caller }) => ({
    has_scheduled: await hasScheduled(db, await bookOf(db, caller.id)),
  }))

  api.on('GET', '/api/keeper/scheduled', {}, ({ caller, origin }) =>
    api.change(async (change) => takeScheduled(change, await bookOf(change, caller.id), origin)),
  )

  api.on('GET', '/api/keeper/bubbles', {}, async ({ caller }) => ({
    list: bubblesOf(await butlerOf(db, await bookOf(db, caller.id))),
  }))
}
