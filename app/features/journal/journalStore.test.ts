import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { PairDayStatusModel } from '../../../shared/records/journal'
import { clearStoreBox } from '../../core/StoreBox'
import { answerCalls } from '../../net/testing'
import { refreshUserProfile } from '../account/profileSync'
import { userStore } from '../account/UserStore'
import {
  journalDraft,
  readJournalMonth,
  storeJournalMonth,
  storeTodayJournalStatus,
  todayPairDayStatus,
} from './journalStore'

const draft = { date: '2026-12-04', content: '还没写完', title: '瘪了' }
const flat = PairDayStatusModel.fromJson({ desc: '我：瘪了', self: { id: 3, title: '瘪了' } })

beforeEach(() => {
  vi.useFakeTimers({ now: new Date(2026, 11, 5) })
  userStore().saveUserInfoJson({ id: 11 })
  userStore().saveMatchInfo({ id: 5 })
  journalDraft().keep(draft)
  storeTodayJournalStatus(flat)
  storeJournalMonth('2026-12', { a: flat, b: null })
})
afterEach(() => {
  vi.useRealTimers()
})

const kept = () => [
  journalDraft().value?.content,
  todayPairDayStatus().desc,
  readJournalMonth('2026-12').length,
]

test('all is there for the same person; with another partner only the draft is, and nothing for anybody else', async () => {
  expect(kept()).toEqual(['还没写完', '我：瘪了', 2])
  clearStoreBox(userStore())
  kept()
  userStore().saveUserInfoJson({ id: 11 })
  userStore().saveMatchInfo({ id: 5 })
  expect(kept()).toEqual(['还没写完', '我：瘪了', 2])
  answerCalls({ 'GET /api/user/profile': { me: { id: 11 }, ta: { id: 22 }, match: { id: 6 } } })
  await refreshUserProfile()
  expect(kept()).toEqual(['还没写完', '', 0])
  userStore().saveUserInfoJson({ id: 12 })
  expect(kept()).toEqual([undefined, '', 0])
})

test('a status holds for its day, a month until another one is loaded, a draft until it is saved', () => {
  vi.setSystemTime(new Date(2026, 11, 6))
  storeJournalMonth('2026-11', {})
  expect(kept()).toEqual(['还没写完', '', 0])
})
