import { describe, expect, test } from 'vitest'
import { makeUpVideosNeeded } from '../checkInTable'
import { formatDate } from '../dates'
import { formatPlaceholders } from '../placeholders'
import { AssistantGoalType, AssistantStatus, AssistantTaskCenter } from './assistant'
import {
  BillFlowModel,
  BillFlowRequest,
  compareBills,
  EmojiTextListModel,
  FlowType,
  flowTypeFromValue,
  MonthSummaryModel,
} from './bill'
import { FlowListItemModel, FlowPageModel, ScopeAmountsModel } from './billLists'
import { ScopedBudgetModel } from './budget'
import { ButlerInfo, ButlerPhase, ButlerTaskList, butlerPhaseOf } from './butler'
import { AppTypesConfig, categoryImageByName, TypeIconsModel } from './category'
import { ChallengeTaskModel, CheckInRecordModel, CheckInStatus, CheckInTaskType } from './challenge'
import { DocLinkModel, FaqGroupListModel, FeedbackRecordModel } from './feedback'
import {
  DayStatusModel,
  JournalNoteModel,
  JournalNotePairModel,
  JournalStatusListModel,
  PairDayStatusModel,
} from './journal'
import { parseTMMessage, TMMessage } from './message'
import { featuresFor, monthlyReportFor, ReportListModel } from './monthlyReport'
import {
  SavePlanConfirmStatus,
  SaveType,
  SavingsPlanDetail,
  SavingsPlanGroupsModel,
  SavingsPlanModel,
  savePlanConfirmStatusFromCode,
  saveTypeShortLabel,
  WishSummaryModel,
} from './plan'
import { ReceiptModel } from './receipt'
import { maskNickname, nicknameWeight, UserProfileModel } from './user'
import { VaultDetailModel, VaultListModel } from './vault'
import { NextType, WelfareHomeModel, WelfareHomeV2Model } from './welfare'

describe('bills', () => {
  test('an empty object is an empty bill', () => {
    const bill = BillFlowModel.fromJson({})
    expect(bill).toMatchObject({ id: 0, amount: 0, amount_user: null, auto: false, images: [], comments: [] })
    expect(BillFlowModel.toJson(bill)).toMatchObject({ amount_user: null, auto: false })
    expect(BillFlowModel.toJson({ ...bill, tempId: 'x', from: 3 })).not.toHaveProperty('tempId')
    const request = BillFlowRequest.toJson(BillFlowRequest.fromJson({}))
    expect(request).toMatchObject({ amount: 0, remark: null, auto: false, images: [], comments: [] })
  })

  test('strict values are refused when they have another type, lenient ones read as empty', () => {
    expect(() => BillFlowModel.fromJson({ amount: '12' })).toThrow('"amount"')
    expect(() => BillFlowModel.fromJson({ comments: [1] })).toThrow('"comments"')
    const bill = BillFlowModel.fromJson({
      flow_time: 12,
      comments: [{ id: 7, text: '好' }],
      reactions: [{ user_ids: '3' }],
    })
    expect(bill).toMatchObject({
      flow_time: '',
      comments: [{ id: '', text: '好' }],
      reactions: [{ user_ids: [] }],
    })
  })

  test('a day without a list differs from a day with an empty one', () => {
    const month = MonthSummaryModel.fromJson({ list: [{ date: '2024-05-01' }, { list: [{ id: 1 }] }] })
    expect(month.list).toMatchObject([{ date: '2024-05-01', list: null }, { list: [{ id: 1 }] }])
    expect(MonthSummaryModel.fromJson(MonthSummaryModel.toJson(month))).toEqual(month)
  })

  test('an emoji that can not be read is left out', () => {
    const { list } = EmojiTextListModel.fromJson({ list: [{ emoji: '👍', text: '赞' }, '👍'] })
    expect(list).toEqual([{ emoji: '👍', text: '赞' }])
    expect(EmojiTextListModel.fromJson({}).list).toBeNull()
  })

  test('a bill as a request has its own day, or today when it has none', () => {
    const bill = BillFlowModel.fromJson({ id: 7, amount: 5, datetime: '2026-12-05', remark: '面' })
    const request = BillFlowRequest.fromFlow(bill)
    expect(request).toMatchObject({ id: '7', amount: 5, date: '2026-12-05', remark: '面' })
    expect(request.flow_time).toBe('2026-12-05 00:00')
    const today = formatDate(new Date())
    expect(BillFlowRequest.fromFlow({ ...bill, datetime: 'soon' }).date).toBe(today)
  })

  test('a row of a paged list keeps its moments as they are shown', () => {
    const flow_time = new Date('2024-05-01 08:30').toISOString()
    const row = { datetime: '2024-05-01 08:30:00', flow_time }
    const page = FlowPageModel.fromJson({ list: [{ list: [row, { datetime: 'soon', images: ['a'] }] }] })
    expect(page.list?.[0]?.list).toMatchObject([
      { date: '2024-05-01', time: '2024-05-01 08:30', amount_user: 0, images: null },
      { date: '', time: '', images: ['a'] },
    ])
    expect(page).not.toHaveProperty('next_id')
    expect(() => FlowPageModel.fromJson({ next_id: '5' })).toThrow('"next_id"')
    expect(() => FlowListItemModel.fromJson({})).toThrow('"datetime"')
    expect(() => FlowListItemModel.fromJson({ ...row, images: [1] })).toThrow('"images"')
  })

  test('a year by its owners: a part that is missing has no figures, one with a text is refused', () => {
    const year = ScopeAmountsModel.fromJson({ self: { expense: 100, list: [{ a: 1 }] } })
    expect(year.self).toMatchObject({ expense: 100, income: null, list: [{ a: 1 }] })
    expect(year.all).toEqual({ expense: null, income: null, store: null, remain: null, list: null })
    expect(() => ScopeAmountsModel.fromJson({ all: { list: [{ a: 1, b: 'x' }] } })).toThrow('"b"')
  })

  test('in the order of their ids; one without an id equals any other', () => {
    expect([{ id: 9 }, { id: 3 }].sort(compareBills)).toEqual([{ id: 3 }, { id: 9 }])
    expect([compareBills({}, { id: 3 }), compareBills({ id: 3 }, {})]).toEqual([0, 0])
  })

  test('kinds by their value', () => {
    expect(flowTypeFromValue('store')).toBe(FlowType.store)
    expect(flowTypeFromValue('gift')).toBe(FlowType.income)
    expect(String(FlowType.expense)).toBe('FlowType.expense')
  })
})

test('a receipt without a side reads it as unset; a side without its lines is refused', () => {
  const receipt = ReceiptModel.fromJson({ date: '2026-12-05', self_detail: { amounts: [], income: 5 } })
  expect(receipt.self_detail).toEqual({ amounts: [], income: 5, expense: 0, balance: 0 })
  expect(ReceiptModel.toJson(receipt)).toMatchObject({ other_detail: { amounts: null, balance: null } })
  expect(() => ReceiptModel.fromJson({ self_detail: { balance: 10 } })).toThrow('"amounts"')
  const uncounted = { amounts: [{ amount_type: '餐饮' }] }
  expect(() => ReceiptModel.fromJson({ match_detail: uncounted })).toThrow('"count"')
})

test('categories: pictures come from their own kind, from the second form first, then from the third', () => {
  expect(() => AppTypesConfig.fromJson({ types: [] })).toThrow('"types"')
  const config = AppTypesConfig.fromJson({
    types_v2: { expense: [{ 餐饮: { image: 'v2' } }], income: [{ 其他: { image: 'income' } }] },
    types_v3: {
      income: { active: [{ id: '7', name: '工资', icon: 'v3', custom: 'true' }] },
      expense: { in_active: [{ name: '其他', icon: 'expense' }] },
    },
  })
  expect(config.types_v3.income.active[0]).toMatchObject({ id: 0, custom: false })
  const pictures = (type: FlowType) =>
    ['餐饮', '工资', '其他'].map((name) => categoryImageByName(config, type, name))
  expect(pictures(FlowType.expense)).toEqual(['v2', null, 'expense'])
  expect(pictures(FlowType.income)).toEqual([null, 'v3', 'income'])
})

test('icons to choose from: what is no set is left out, a set without its kind is refused', () => {
  const set = { type: '餐饮', urls: ['a.svg'] }
  expect(TypeIconsModel.fromJson({ type_icons: [set, 5] }).type_icons).toEqual([set])
  expect(() => TypeIconsModel.fromJson({ type_icons: [{ urls: [] }] })).toThrow('"type"')
  expect(() => TypeIconsModel.fromJson({ type_icons: set })).toThrow('"type_icons"')
})

test.each([
  ['{"type": 2, "data": {"matched": true}}', 'match', { matched: true }],
  ['{"type": 2}', 'match', { matched: false }],
  ['{"type": 4, "data": {"flow_id": "12"}}', 'billState', { flow_id: 0 }],
  ['{"type": "3"}', 'unknown', {}],
  ['{"type": 99}', 'unknown', {}],
])('the message %s is of the kind %s', (text, kind, body) => {
  const message = parseTMMessage(text)
  expect(message.type.name).toBe(kind)
  expect(message.body).toEqual(body)
  expect(message.msgId).toMatch(/^[0-9a-f]{32}$/)
})

describe('journal', () => {
  const note = { id: 4, title: '瘪了', status_id: 2, flows: [{ id: 1 }, { id: 2 }], flow_ids: [1, 2] }

  test('a note is written as far as it is set, and a draft comes back whole', () => {
    expect(JournalNoteModel.toJson({})).toEqual({})
    const empty = JournalNoteModel.toJson(JournalNoteModel.fromJson({}))
    expect(Object.keys(empty)).toEqual('id content date image title default_title status_id'.split(' '))
    const draft = JournalNoteModel.fromJson(note)
    expect(JournalNoteModel.fromJson(JournalNoteModel.toJson(draft))).toEqual(draft)
    expect(() => JournalNoteModel.fromJson({ flow_ids: [1, '2'] })).toThrow('"flow_ids"')
  })

  test('a copy equals its note; bills in another order are no change, one more or none at all is', () => {
    const now = JournalNoteModel.fromJson(note)
    const before = JournalNoteModel.copy(now)
    expect([before.status_id, JournalNoteModel.areEqual(before, now)]).toEqual([undefined, true])
    const turned = { ...now, flow_ids: [2, 1], flows: now.flows?.toReversed() ?? null }
    expect(JournalNoteModel.areEqual(before, turned)).toBe(true)
    for (const changes of [{ flow_ids: [1] }, { flows: null }, { title: '鼓鼓的' }])
      expect(JournalNoteModel.areEqual(before, { ...now, ...changes })).toBe(false)
  })

  test('a day needs both notes; of its status the partner may be missing', () => {
    expect(() => JournalNotePairModel.fromJson({ self: {} })).toThrow('"ta"')
    expect(PairDayStatusModel.fromJson({ self: { id: 3 } }).ta).toEqual(DayStatusModel.fromJson({}))
    expect(JournalStatusListModel.fromJson({ list: [{ id: '4' }] }).list[0]?.id).toBe(-1)
  })
})

test('a message keeps what stands at its top level, and is written with its body as text', () => {
  const message = TMMessage.fromJson({ type: 4, data: { flow_id: 7 }, planId: 3, msg_id: 'm' })
  expect(message.raw.planId).toBe(3)
  const [first, second] = [message.toJsonText(), message.toJsonText()].map((text) => JSON.parse(text))
  expect(first).toMatchObject({ msg_type: 4, data: '{"flow_id":7}' })
  expect(first.msg_id).not.toBe(second.msg_id)
  expect(() => parseTMMessage('[1]')).toThrow()
  expect(() => parseTMMessage('{"msg_id": 5}')).toThrow()
})

test('a profile with wrong types reads as one without them', () => {
  const profile = UserProfileModel.fromJson({ id: '12', gender: 1.5, is_virtual: 'true', other: 1 })
  expect(profile).toMatchObject({ id: null, gender: null, is_virtual: false, expired_at: '' })
  expect(profile).not.toHaveProperty('other')
})

test.each([
  ['abc', 3],
  ['小啾朵', 6],
  ['a中', 3],
  ['👍🏽', 2],
])('the nickname "%s" weighs %i', (text, weight) => {
  expect(nicknameWeight(text)).toBe(weight)
})

test.each([
  ['/api/flows/%1', [42], '/api/flows/42'],
  ['%2 %1', ['a', 'b'], 'a b'],
  ['%1 and %2', ['x'], 'x and %2'],
  ['%10', ['x'], 'x'],
  ['100% %a', ['x'], '100% %a'],
  ['%1', [], '%1'],
])('the template "%s" with %j gives "%s"', (template, values, text) => {
  expect(formatPlaceholders(template, values)).toBe(text)
})

test('the welfare centre: what is missing reads as empty, what has another form is refused', () => {
  const home = WelfareHomeModel.fromJson({ check_in: { list: [{ day: 2, is_today: 1 }] } })
  expect(home).toMatchObject({
    cash: 0,
    tasks: [],
    check_in: { start_date: '', list: [{ is_today: false }] },
  })
  expect(WelfareHomeModel.fromJson({}).check_in).toEqual({ start_date: '', end_date: '', list: [] })
  expect(() => WelfareHomeModel.fromJson({ tasks: {} })).toThrow('"tasks"')
  expect(() => WelfareHomeModel.fromJson({ check_in: [] })).toThrow('"check_in"')
})

test('the cash pool is read but never written, and its next step is a task unless it says "rank"', () => {
  const stepOf = (next_type: unknown) =>
    WelfareHomeV2Model.fromJson({ cash_pool: { id: 3, next_type } }).cash_pool.next_type
  expect(['rank', 'task', 'unknown', null].map(stepOf)).toEqual([
    NextType.rank,
    ...[NextType.task, NextType.task, NextType.task],
  ])
  const home = WelfareHomeV2Model.fromJson({ cash: 5, cash_pool: { id: 3 } })
  expect(WelfareHomeV2Model.fromJson(WelfareHomeV2Model.toJson(home))).toMatchObject({
    cash: 5,
    cash_pool: { id: 0, ranks: [] },
  })
})

test.each([
  ['', ''],
  ['  ', ''],
  [' 安 ', '安****'],
  ['安娜', '安****娜'],
  ['一只小松鼠🐿', '一****🐿'],
])('strangers see the nickname "%s" as "%s"', (nickname, shown) => {
  expect(maskNickname(nickname)).toBe(shown)
})

test('budgets are there for all three, whatever the server sends', () => {
  const read = ScopedBudgetModel.fromJson({ self: { total_target: '100' }, ta: 3 })
  expect(read).toMatchObject({ self: { total_target: 0, type_target_list: null }, ta: { has_prev: false } })
  expect(ScopedBudgetModel.toJson(read).both).toMatchObject({ total_expense: 0, type_target_list: null })
  expect(() => ScopedBudgetModel.fromJson({ self: { type_target_list: [1] } })).toThrow('"type_target_list"')
})

describe("a month's report", () => {
  const part_1 = {
    ...{ self_title: 'A', self_avatar: 'a.png', self_features: ['x', '', 'y'] },
    ...{ other_title: 'B', other_features: ['p'] },
  }

  test('tells titles and features from the side of who reads it', () => {
    const own = monthlyReportFor(7).fromJson({ user_id: 7, part_1 }).part_1
    expect(own).toMatchObject({ self_title: 'A', other_title: 'B', mergedFeatures: ['x', 'p', 'y'] })
    const partners = monthlyReportFor(8).fromJson({ user_id: 7, part_1 }).part_1
    expect(partners).toMatchObject({ self_title: 'B', other_title: 'A', other_avatar: 'a.png' })
    expect(partners).toMatchObject({ self_features: ['x', 'y'], mergedFeatures: ['p', 'x', 'y'] })
    expect(monthlyReportFor(null).fromJson({ part_1 }).part_1.self_title).toBe('B')
  })

  test('whatever the server sends, it can be shown; features that are no texts are refused', () => {
    const detail = [{ proportion: 130 }, { proportion: '12' }, { proportion: 12.5 }, { proportion: -1 }]
    const report = monthlyReportFor(7).fromJson({ part_1: 5, part_2: { detail }, part_3: {} })
    expect(report.part_1).toMatchObject({ self_features: [], word_cloud: null, flow_count: 0 })
    expect(report.part_2.detail.map(({ proportion }) => proportion)).toEqual([100, 0, 12.5, 0])
    expect(report.part_3).toEqual([])
    expect(() => featuresFor(true).fromJson({ self_features: [1] })).toThrow('"self_features"')
  })

  test.each([
    [1, 'creating'],
    [4, 'failed'],
    [0, 'uknown'],
    [5, 'uknown'],
    [undefined, 'uknown'],
  ])('the state %s is called %s', (state, name) => {
    expect(ReportListModel.fromJson({ list: [{ state }] }).list[0]?.state.name).toBe(name)
  })
})

describe('savings plans', () => {
  test('a plan has a way to save; one that the app does not know is "unknown"', () => {
    const plan = SavingsPlanModel.fromJson({ id: 5, method: 'increment_weekly', stored: true, wish_id: '9' })
    expect(plan).toMatchObject({ id: 5, method: SaveType.increment_weekly, wish_id: 0, current: 0 })
    expect(SavingsPlanModel.fromJson(SavingsPlanModel.toJson(plan))).toEqual({ ...plan, stored: false })
    expect(SavingsPlanModel.fromJson({ method: 'yearly' }).method).toBe(SaveType.unknown)
    expect(() => SavingsPlanModel.fromJson({ current: '100' })).toThrow('"current"')
    expect(() => SavingsPlanModel.fromJson({ wish_item: 'bike' })).toThrow('"wish_item"')
  })

  test('a group that is missing differs from an empty one; deposits are a list or none', () => {
    expect(SavingsPlanGroupsModel.fromJson({ finished: [] })).toMatchObject({
      finished: [],
      in_confirm: null,
    })
    expect(SavingsPlanDetail.fromJson({ self: {} })).toEqual({ plan: null, self: [], other: [] })
  })

  test.each([
    [SaveType.weekly, '每周\n定期存'],
    [SaveType.increment_daily, '365天\n存钱'],
    [SaveType.daily_free, '自由存钱'],
    [SaveType.unknown, '12月\n存钱'],
  ])('%s fits into two lines', (type, label) => expect(saveTypeShortLabel(type)).toBe(label))

  test('only a plan that waits for the partner is unconfirmed', () => {
    const { unConfirmed, confirmed } = SavePlanConfirmStatus
    expect([0, 1, 2].map(savePlanConfirmStatusFromCode)).toEqual([confirmed, unConfirmed, confirmed])
  })

  test('a wish keeps its last day when it is written and read again', () => {
    const wish = WishSummaryModel.fromJson({ id: 3, end_time: '2027-01-31' })
    expect(WishSummaryModel.toJson(wish)).toMatchObject({ endTime: '2027-01-31' })
    expect(WishSummaryModel.fromJson(WishSummaryModel.toJson(wish))).toEqual(wish)
  })
})

test('vaults: an automatic plan that is not whole refuses its vault, a missing list is no empty one', () => {
  const texts = { calendar_type: 'DAILY', name: '每天' }
  const plan = { ...texts, amount: 1, current: 0, id: 1, plan_status: 1, plan_times: 7, user_id: 2 }
  expect(() => VaultDetailModel.fromJson({ plan_list: [plan] })).toThrow('"plan_type"')
  expect(VaultDetailModel.fromJson({ plan_list: [{ ...plan, plan_type: 1 }] }).plan_list).toHaveLength(1)
  expect(VaultDetailModel.fromJson({ plan_list: null }).plan_list).toEqual([])
  const list = VaultListModel.fromJson({ latest_finished_plan: { vault_id: 3 } })
  expect(list).toMatchObject({ list: null, latest_finished_plan: { plan: null, vault_id: 3 } })
  expect(() => VaultListModel.fromJson({ latest_finished_plan: 3 })).toThrow('"latest_finished_plan"')
})

describe('assistant', () => {
  const tasks = (daily: object[], goal: unknown = {}) =>
    AssistantTaskCenter.fromJson({ goal, daily_tasks: { list: daily } })

  test('without a goal the page is refused, an empty one means that none is set', () => {
    expect(() => AssistantTaskCenter.fromJson({})).toThrow('"goal"')
    expect(tasks([]).goal).toMatchObject({ title: '', total_deposit: 0, goal_type: AssistantGoalType.none })
  })

  test.each([
    ['record_life', 'recordLife'],
    ['none', 'unsupported'],
    ['Deposit', 'unsupported'],
  ])('the goal "%s" reads as %s', (goal_type, name) => {
    expect(tasks([], { goal_type }).goal.goal_type.name).toBe(name)
  })

  test('a task is named by either key; an unknown status is an open task', () => {
    const { list } = tasks([
      { type: 'watch', status: 2 },
      { task_type: 'store', type: 'x', status: 5 },
      { status: '2' },
    ]).daily_tasks
    expect(
      list.map(({ task_type, status, shownAsReceived }) => [task_type, status, shownAsReceived]),
    ).toEqual([
      ['watch', AssistantStatus.received, true],
      ['store', AssistantStatus.uncompleted, false],
      ['', AssistantStatus.uncompleted, false],
    ])
  })

  test('what the month has cost stands with the largest first', () => {
    const type_expense_list = [10, 300, 20].map((expense) => ({ expense }))
    const { target_progress } = tasks([], { target_progress: { type_expense_list } }).goal
    expect(target_progress.type_expense_list.map(({ expense }) => expense)).toEqual([300, 20, 10])
  })
})

test('a day of the challenge is open, and a task a check-in, unless the number or word is known', () => {
  const { uncompleted, completed, received } = CheckInStatus
  const statuses = [0, 1, 2, 3, -1, '1', undefined].map(
    (status) => CheckInRecordModel.fromJson({ status }).status,
  )
  expect(statuses).toEqual([uncompleted, completed, received, ...Array(4).fill(uncompleted)])
  const types = ['store', 'unknown', null].map(
    (task_type) => ChallengeTaskModel.fromJson({ task_type }).task_type,
  )
  expect(types).toEqual([CheckInTaskType.store, CheckInTaskType.checkIn, CheckInTaskType.checkIn])
  expect([0, 3, 40].map((times) => makeUpVideosNeeded(times))).toEqual([1, 1, 1])
})

describe('help and feedback', () => {
  const sent = { id: 1, biz: 'fenmo', created_at: '2026-12-30T12:30:00+08:00' }

  test('a report needs a moment; without a status it is in repair', () => {
    expect(FeedbackRecordModel.fromJson(sent)).toMatchObject({
      status: 1,
      feedback_type: 'bug',
      created_at: sent.created_at,
      reply: null,
    })
    expect(FeedbackRecordModel.fromJson({ ...sent, reply: [] }).reply).toEqual([])
    for (const changes of [{ created_at: 'now' }, { created_at: null }, { updated_at: 'now' }, { id: null }])
      expect(() => FeedbackRecordModel.fromJson({ ...sent, ...changes })).toThrow()
    const reply = [{ text: 'x', created_at: sent.created_at }]
    expect(() => FeedbackRecordModel.fromJson({ ...sent, reply })).toThrow('"resources"')
  })

  test('a question takes what is missing or of another type as the usual', () => {
    expect(DocLinkModel.fromJson({ link: 5, active: 'true' })).toMatchObject({
      link: '/sop_home',
      active: false,
    })
    expect(FaqGroupListModel.fromJson({ list: [{ id: 1, sort: '2' }] }).list).toEqual([
      { id: 1, biz: '0', questions: [], name: null, sort: 0 },
    ])
  })
})

test('a butler reads what is wrong as empty, and what it does next strictly', () => {
  const step = { identifier: 'daiji', loop: true, duration: 0 }
  const list = [{ animation: [step], action_message: '你好', shape: 'bear', priority: 0 }]
  const butler = ButlerInfo.fromJson({ keeper_name: '团子', mood: '5', action: { list }, relationship_id: 3 })
  expect(butler).toMatchObject({ mood: 0, hatch_task_list: [], action: { from_break: false, satiety: 0 } })
  expect(butler).toMatchObject({ phase: ButlerPhase.hatched.number, reply: true, chatter: true })
  const saved = ButlerInfo.fromJson(ButlerInfo.toJson(butler))
  expect(saved).toEqual({ ...butler, relationship_id: 0 })
  expect(ButlerInfo.fromJson({}).action.list).toEqual([])
  expect(() => ButlerTaskList.fromJson({ mood: '5' })).toThrow('"mood"')
  expect([3, 7].map(butlerPhaseOf)).toEqual([ButlerPhase.hatched, ButlerPhase.unclaimed])
})
