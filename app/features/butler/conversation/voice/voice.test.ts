import { beforeEach, expect, test, vi } from 'vitest'
import { completer } from '../../../../core/completer'
import { host } from '../../../../host/bridge'
import { recorderChannelName } from '../../../../host/recorder'
import { answerCalls } from '../../../../net/testing'
import * as dialogs from '../../../../ui/dialogs/CustomMessageDialog'
import * as toast from '../../../../ui/toast'
import { uploadVoiceMessage } from './uploadVoiceMessage'
import { VoiceInput } from './VoiceInput'
import { formatRecordingTime, VoiceLevel, voiceLevelOf } from './voiceLevel'

const aRecording = (length: number) => ({ sound: new Blob(['sound']), length, words: '' })

/** What the phone does, and what the person sees. */
let happened: string[]
let opens: Promise<boolean>
let length: number
/** On the phone. */
let files: string[]
let voice: VoiceInput
beforeEach(() => {
  happened = []
  files = ['/im/audio/record/tm_1.aac']
  opens = Promise.resolve(true)
  length = 1001
  vi.spyOn(toast, 'showToast').mockImplementation((text) => void happened.push(text))
  host.provide(recorderChannelName, {
    async start() {
      const isOn = await opens
      if (isOn) happened.push('on')
      return isOn
    },
    stop() {
      happened.push('off')
      return aRecording(length)
    },
  })
  host.provide('files', {
    write: ({ path }: { path: string }) => void files.push(path),
    removeFolder(path: string) {
      files = files.filter((file) => !file.startsWith(`${path}/`))
    },
  })
  voice = new VoiceInput(async () => {
    happened.push('sent')
    return true
  })
})
const settled = () => new Promise((done) => setTimeout(done))
const hears = (length: number) => host.call(recorderChannelName, 'progress', { length, loudness: 0.1 })

test.each<[string, number, () => unknown, string[], number?]>([
  ['released', 1001, () => voice.finishVoicePress(), ['sent'], 1],
  ['released after a second', 1000, () => voice.finishVoicePress(), ['录音时间太短'], 1],
  [
    'released on the circle',
    5000,
    () => {
      voice.isCancelling.value = true
      voice.finishVoicePress()
    },
    [],
  ],
  ['held for a minute', 60_000, () => hears(60_000), ['sent', '录音时间过长，已为您自动发送'], 1],
  [
    'held for a minute on the circle',
    60_000,
    () => {
      voice.isCancelling.value = true
      return hears(60_000)
    },
    [],
  ],
])('a recording that is %s', async (_name, recorded, end, expected, kept = 0) => {
  length = recorded
  const press = voice.startVoicePress()
  await settled()
  await end()
  // The finger may still go up.
  voice.finishVoicePress()
  await press
  await settled()
  expect(happened).toEqual(['on', 'off', ...expected])
  expect(files).toEqual(Array(kept).fill(expect.stringMatching(/^\/im\/audio\/record\/tm_\d{13}\.aac$/)))
})

test('who lets go before the microphone is on has it switched off; the next press records', async () => {
  const question = completer<boolean>()
  opens = question.promise
  length = 3
  void voice.startVoicePress()
  voice.finishVoicePress()
  void voice.startVoicePress()
  question.complete(true)
  await settled()
  expect(happened).toEqual(['on', 'off', '录音时间太短', 'on'])
  voice.finishVoicePress('dropped')
  await settled()
  expect(happened.at(-1)).toBe('off')
})

test.each([
  [async () => false, '没有权限'],
  [() => Promise.reject(new Error('no microphone')), '无法录音，请检查麦克风'],
])('a press ends by itself when the phone does not record', async (start, told) => {
  host.provide(recorderChannelName, { start })
  await voice.startVoicePress()
  expect(happened).toEqual([told])
})

test('what the server refuses is no success; what got no answer can go out again, as the same message', async () => {
  const wishes = [true, false]
  vi.spyOn(dialogs, 'showCustomMessageDialog').mockImplementation(async () => wishes.shift())
  const lost = { code: 500, msg: '' }
  const replies = [lost, { code: 200 }, lost, { code: 400, msg: '语音太长了' }]
  const calls = answerCalls({
    'POST /api/keeper/speech': () => ({ data: null, msg: '', ...replies.shift() }),
  })
  const results = []
  for (const _ of [1, 2, 3]) results.push(await uploadVoiceMessage(aRecording(2400)))
  expect([results, happened]).toEqual([
    [true, false, false],
    ['发送失败', '发送失败'],
  ])
  const ids = calls.map(({ headers }) => headers['X-Request-ID'])
  expect(new Set(ids.slice(0, 2)).size).toBe(1)
  expect(new Set(ids).size).toBe(3)
  const form = calls[0]?.body as FormData
  expect(form.get('duration')).toBe('2400')
})

test('the bars follow the voice calmly', () => {
  expect([0.05, 0.5, 1].map(voiceLevelOf)).toEqual([expect.closeTo(0.275, 3), 1, 1])
  const follower = new VoiceLevel()
  expect([0, 100, 199, 200].map((now) => follower.take(1, now))).toEqual([0.3, 0.3, 0.3, 0.51])
  expect([0, 75_000, 3_725_999].map(formatRecordingTime)).toEqual(['00:00:00', '00:01:15', '01:02:05'])
})
