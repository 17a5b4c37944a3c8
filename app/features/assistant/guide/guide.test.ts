import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { appRouter, type PageEntry } from '../../../core/router'
import { setStoreValue } from '../../../core/StoreBox'
import { commonStore } from '../../../core/stores'
import type { HttpRequest } from '../../../net/HttpClient'
import { answerCalls } from '../../../net/testing'
import { userStore } from '../../account/UserStore'
import { assistantGoalStatus, storeAssistantGoalStatus } from '../goalStatus'
import { AssistantPlanCreateViewModel } from '../plan/AssistantPlanCreateViewModel'
import { AssistantGreetViewModel } from './AssistantGreetViewModel'
import { AssistantGuideViewModel } from './AssistantGuideViewModel'
import { AssistantInfoViewModel } from './AssistantInfoViewModel'
import { AssistantQaViewModel } from './AssistantQaViewModel'

const refused = { code: 500, data: null, msg: '服务器开小差了' }
let replies: Record<string, unknown>
let calls: HttpRequest[]
let guide: AssistantGuideViewModel

beforeEach(() => {
  vi.useFakeTimers()
  vi.stubGlobal('matchMedia', () => ({ matches: false }))
  const plain = {
    'POST /api/assistant/goal': {},
    'PATCH /api/user/profile': {},
    'POST /api/match/virtual': refused,
  }
  replies = plain
  calls = answerCalls(Object.fromEntries(Object.keys(plain).map((call) => [call, () => replies[call]])))
  userStore().saveUserInfoJson({ id: 7, nickname: '用户7', birthday: '2000-01-01' })
  setStoreValue(true, 'is_new_user', userStore())
  storeAssistantGoalStatus(commonStore(), 7, 1)
  guide = new AssistantGuideViewModel()
  guide.initViewModel()
})
afterEach(() => {
  guide.disposeViewModel()
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

const pass = (ms = 3000) => vi.advanceTimersByTimeAsync(ms)
const sent = (method: string) => calls.filter((call) => call.method === method).map(({ body }) => body)

/** The step that shows. */
function step<Step>(type: new (...args: never[]) => Step): Step {
  if (!(guide.step.value instanceof type))
    throw new Error(`the guide shows ${guide.step.value.constructor.name}`)
  return guide.step.value
}

async function reachQuestions(): Promise<AssistantQaViewModel> {
  await pass(4440)
  void step(AssistantGreetViewModel).leave()
  await pass()
  return step(AssistantQaViewModel)
}

function choose(questions: AssistantQaViewModel, text: string): void {
  const option = questions.node.value.options.find(({ anwer }) => anwer === text)
  if (!option) throw new Error(`"${questions.node.value.question}" has no answer "${text}"`)
  questions.onGuideOptionTap(option)
}

async function answer(questions: AssistantQaViewModel, ...texts: string[]): Promise<void> {
  for (const text of texts) {
    choose(questions, text)
    void questions.onGuideNextTap()
    // With the statement in between.
    await pass(5000)
  }
}

const saving = ['我要努力攒下一笔钱', '每天都攒', '我每天要攒30块']
const rest = ['不知道', '我不想和搭子一起记账']

test('the answers lead to a goal; the guide is over once the server has it', async () => {
  await answer(await reachQuestions(), ...saving, '希望，我很难长期坚持', ...rest)
  expect(sent('POST')[0]).toEqual({
    goal_type: 'deposit',
    choice1: '1',
    choice2: '1',
    choice1_content: '每天都攒',
    choice2_content: '我每天要攒30块',
    help_content: '希望，我很难长期坚持',
    match_content: '👁️监督我记账，养成好习惯',
    match_exp_content: '我不想和搭子一起记账',
    known_match_content: '不知道',
  })
  expect([guide.guideGoalText, guide.guideTagTitle, guide.guideTags]).toEqual([
    '努力攒下一笔钱',
    '攒钱自律王者',
    ['攒钱王者', '每天攒￥30'],
  ])
  expect(assistantGoalStatus(7)).toBe(0)
  step(AssistantInfoViewModel)
})

test('who steps back and answers anew has only the new answer', async () => {
  const questions = await reachQuestions()
  await answer(questions, ...saving, '希望，我很难长期坚持')
  expect(questions.node.value.question).toContain('对了，你知道')
  questions.guideStepBack()
  await pass()
  questions.guideStepBack()
  await pass()
  expect([questions.node.value.question, questions.chosen.valueOrNull?.anwer]).toEqual([
    '你希望每天能够攒下多少钱呢？',
    '我每天要攒30块',
  ])
  await answer(questions, '我每天要攒50块', '不希望，我是一个自律的人', ...rest)
  expect(sent('POST')[0]).toMatchObject({ choice2: '2', help_content: '不希望，我是一个自律的人' })
  expect(guide.guideTags).toEqual(['攒钱王者', '每天攒￥50'])
})

test.each([1500, 2100])('a step back %i ms after the tap ends the wait of a statement', async (ms) => {
  const questions = await reachQuestions()
  await answer(questions, ...saving)
  choose(questions, '希望，我很难长期坚持')
  void questions.onGuideNextTap()
  await pass(ms)
  expect(questions.node.value.transition).toBe(true)
  questions.guideStepBack()
  await pass(5000)
  expect(questions.node.value.question).toBe('你希望我们来帮助你达成你的目标吗？')
  expect([questions.bubble.value, questions.answersArea.value]).toEqual(['in', 'in'])
  await answer(questions, '希望，我很难长期坚持', ...rest)
  expect(sent('POST')[0]).toMatchObject({ help_content: '希望，我很难长期坚持' })
})

test('a second tap on "下一步" jumps over no question that was answered before', async () => {
  const questions = await reachQuestions()
  await answer(questions, ...saving)
  for (const _ of saving) {
    questions.guideStepBack()
    await pass()
  }
  for (const wait of [100, 250, 3000]) {
    void questions.onGuideNextTap()
    await pass(wait)
  }
  expect(questions.node.value.question).toBe('你希望的攒钱频率是？')
})

test('answers that got lost are sent again before anything else opens', async () => {
  replies = { ...replies, 'POST /api/assistant/goal': refused }
  await answer(await reachQuestions(), ...saving, '希望，我很难长期坚持', ...rest)
  expect([assistantGoalStatus(7), sent('POST').length]).toEqual([1, 1])
  expect([await guide.areAnswersKept(), assistantGoalStatus(7)]).toEqual([false, 1])
  replies = { ...replies, 'POST /api/assistant/goal': {} }
  expect([await guide.areAnswersKept(), assistantGoalStatus(7)]).toEqual([true, 0])
  // The mascot isn't the partner yet.
  const asked = () => calls.filter(({ path }) => path === '/api/match/virtual').length
  expect([asked(), await guide.areAnswersKept(), asked()]).toEqual([1, true, 2])
  const goals = sent('POST').filter((body) => (body as { goal_type?: string }).goal_type)
  expect(goals).toHaveLength(3)
  expect(goals[2]).toEqual(goals[0])
})

test('the profile is saved once, with what was asked for; without a name the form comes back', async () => {
  await answer(await reachQuestions(), ...saving, '希望，我很难长期坚持', ...rest)
  const profile = step(AssistantInfoViewModel)
  profile.form.typeNickname(' ')
  void profile.onGuideInfoNext()
  await pass()
  expect([sent('PATCH'), profile.answersArea.value]).toEqual([[], 'in'])

  profile.form.typeNickname('安娜')
  void profile.onGuideInfoNext()
  await pass(200)
  void profile.onGuideInfoNext()
  await pass()
  expect(sent('PATCH')).toEqual([{ nickname: '安娜', gender: 0, is_register: true }])
  expect(userStore().loadUserInfo()).toMatchObject({ nickname: '安娜', birthday: '2000-01-01' })
})

test.each([
  ['new', AssistantInfoViewModel, []],
  ['returning', AssistantPlanCreateViewModel, ['/home']],
])(
  'a %s user is asked for a profile or not; the back key leads home only without one',
  async (kind, next, opened) => {
    setStoreValue(kind === 'new', 'is_new_user', userStore())
    guide.disposeViewModel()
    guide = new AssistantGuideViewModel()
    guide.initViewModel()
    await answer(await reachQuestions(), ...saving, '希望，我很难长期坚持', ...rest)
    step<unknown>(next)
    const go = vi.spyOn(appRouter(), 'go')
    vi.spyOn(appRouter(), 'top', 'get').mockReturnValue({ viewModel: guide } as unknown as PageEntry)
    expect(guide.onSystemBack()).toBe(true)
    await pass()
    expect(go.mock.calls.map(([location]) => location)).toEqual(opened)
  },
)
