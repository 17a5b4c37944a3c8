import { beforeEach, expect, test, vi } from 'vitest'
import { RiskRulesModel } from '../../../shared/records/chatRisk'
import { TMMessageBodyType } from '../../../shared/records/message'
import { EventRecorder } from '../../core/analytics'
import { registerService } from '../../core/serviceRegistry'
import { forgetSingles } from '../../core/single'
import { host } from '../../host/bridge'
import type { SdkMessage } from '../../host/chatSdk'
import { answerCalls } from '../../net/testing'
import { userStore } from '../account/UserStore'
import { checkKeeperSchedule, onHomeMainMessage, onUserOnlineReply } from './keeperSchedule'
import { mxim } from './MXIM'
import { chatRiskService } from './risk/ChatRiskService'
import { findRiskRule } from './risk/findRiskRule'
import type { RiskCheckTask } from './risk/riskWorker'
import { sendImCustomMessage } from './sendImCustomMessage'

let sent: SdkMessage[]
let isReachable: boolean

function begin(): void {
  userStore().saveUserInfoJson({ id: 1, group_id: '7' })
  host.provide('chat_sdk', {
    fetchProfiles: () => [],
    sendMessage(message: SdkMessage) {
      if (!isReachable) throw new Error('no answer')
      sent.push(message)
    },
  })
  mxim().ready.complete(true)
  mxim().chatUser = { userId: 'u_a', nickname: '', avatarUrl: '' }
}

beforeEach(() => {
  sent = []
  isReachable = true
  begin()
})

test('what the butler has to say goes into the group, and counts once it has arrived', async () => {
  const counted: unknown[] = []
  const trackCmgoEvent = (name: string, parameters: object) => counted.push([name, parameters])
  registerService(EventRecorder, () => ({ trackCmgoEvent }) as unknown as EventRecorder)
  const waiting = [{ msg_type: 'flow', id: '3', amount: 12, data: { flows: [] } }, { msg_type: 'summary' }]
  answerCalls({ 'GET /api/keeper/scheduled': waiting })
  isReachable = false
  await checkKeeperSchedule()
  expect([sent, counted]).toEqual([[], []])
  isReachable = true
  await checkKeeperSchedule()
  expect(sent.map(({ to, body }) => [to, body])).toEqual([
    [
      '7',
      expect.objectContaining({
        params: { msg_type: 'flow', id: '3', amount: '12', data: '{"flows":[]}', isKeeper: 'true' },
      }),
    ],
    ['7', expect.objectContaining({ params: { msg_type: 'summary', isKeeper: 'true' } })],
  ])
  expect(sent[0]?.attributes).toMatchObject({
    em_push_template: { content_args: ['叮叮叮·今日总结请查收～'] },
  })
  expect(counted).toEqual([
    ['AIMessage.Send.SUC', { type: 'regular' }],
    ['AIMessage.Send.SUC', { type: 'summary' }],
  ])
})

test('only a clear word of the server makes the app ask for such messages', async () => {
  const calls = answerCalls({ 'GET /api/keeper/scheduled': [] })
  for (const data of [{ has_scheduled: 'true' }, { has_scheduled: 1 }, {}, null]) onUserOnlineReply(data)
  const command = (type: TMMessageBodyType) => ({ type }) as Parameters<typeof onHomeMainMessage>[0]
  onHomeMainMessage(command(TMMessageBodyType.billState))
  await vi.waitFor(() => expect(calls).toHaveLength(0))
  onUserOnlineReply({ has_scheduled: true })
  onHomeMainMessage(command(TMMessageBodyType.sendIMCustomMessage))
  await vi.waitFor(() => expect(calls).toHaveLength(2))
})

const wordRule = {
  id: 2,
  matchPattern: 1,
  words: '微.?信',
  senderTips: '小心',
  receiverTips: '当心',
  source: '',
}
const rules = RiskRulesModel.fromJson({
  whitelistContent: ['微信支付'],
  riskContent: [
    { id: 1, matchPattern: 2, content: '加V(信)', warning: '', source: '' },
    { id: 3, matchPattern: 1, content: '(', warning: '', source: '' },
  ],
  riskWords: [wordRule, { ...wordRule, id: 4, words: '微信支付.*' }],
})

test.each([
  ['来加v(信)吧，微信也行', 1],
  ['来加V信吧', undefined],
  ['微 信', 2],
  ['微信支付，微-信', 2],
  ['早饭', undefined],
])('"%s" breaks rule %s', (text, id) => {
  expect(findRiskRule(text, rules)?.id).toBe(id)
})

test('a text that a rule forbids stays here, one that a rule marks takes its tips along, also without the server', async () => {
  class PlayedWorker {
    postMessage({ text, rules }: RiskCheckTask, [reply]: MessagePort[]) {
      reply?.postMessage(findRiskRule(text, rules))
    }
  }
  vi.stubGlobal('Worker', PlayedWorker)
  const say = async (body: string) => (await sendImCustomMessage('7', { body })).name
  const answers: Record<string, object> = { 'GET /risk/rule': RiskRulesModel.toJson(rules) }
  answerCalls(answers)
  for (const isServerThere of [true, false]) {
    if (!isServerThere) {
      delete answers['GET /risk/rule']
      forgetSingles()
      begin()
    }
    mxim().requestInterceptors.push(chatRiskService().checkMessageRisk)
    // No message waits for the rules.
    await vi.waitFor(async () => expect(await say('加V(信)')).toBe('unknowFail'))
    sent = []
    expect([await say('加V(信)'), await say('微信'), await say('早饭')]).toEqual(['unknowFail', 'ok', 'ok'])
    expect(sent.map(({ attributes }) => attributes)).toEqual([{ riskModel: wordRule }, {}])
  }
  vi.unstubAllGlobals()
})

test('a rule that never comes to an end stops its text, not those that follow', async () => {
  vi.useFakeTimers()
  const ended = vi.fn()
  let isEndless = true
  class PlayedWorker {
    terminate = ended
    postMessage(_task: RiskCheckTask, [reply]: MessagePort[]) {
      if (!isEndless) reply?.postMessage(null)
    }
  }
  vi.stubGlobal('Worker', PlayedWorker)
  answerCalls({ 'GET /risk/rule': {} })
  mxim().requestInterceptors.push(chatRiskService().checkMessageRisk)
  const first = sendImCustomMessage('7', { body: 'aaaaaaaa!' })
  await vi.advanceTimersByTimeAsync(10_000)
  expect([(await first).name, ended.mock.calls.length]).toEqual(['unknowFail', 1])
  isEndless = false
  vi.useRealTimers()
  expect((await sendImCustomMessage('7', { body: '早饭' })).name).toBe('ok')
  vi.unstubAllGlobals()
})
