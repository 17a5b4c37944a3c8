import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { PairDayStatusModel } from '../../../shared/records/journal'
import { setStoreValue } from '../../core/StoreBox'
import { journalsStore } from '../../core/stores'
import { userStore } from '../account/UserStore'
import {
  loadJournalDraft,
  readJournalMonth,
  storeJournalDraft,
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
  storeJournalDraft(draft)
  storeTodayJournalStatus(flat)
  storeJournalMonth('2026-12', { a: flat, b: null })
})
afterEach(() => {
  vi.useRealTimers()
})

const kept = () => [
  loadJournalDraft()?.content,
  todayPairDayStatus().desc,
  readJournalMonth('2026-12').length,
]

test('all is there for the same person in the same pairing, and gone for anybody else', () => {
  expect(kept()).toEqual(['还没写完', '我：瘪了', 2])
  userStore().saveMatchInfo({ id: 6 })
  expect(kept()).toEqual([undefined, '', 0])
  storeJournalDraft(draft)
  userStore().saveUserInfoJson({ id: 12 })
  expect(kept()).toEqual([undefined, '', 0])
})

test('a status holds for its day, a month until another one is loaded, and an empty draft is none', () => {
  vi.setSystemTime(new Date(2026, 11, 6))
  storeJournalMonth('2026-11', {})
  setStoreValue({}, 'journals_draft', journalsStore())
  expect(kept()).toEqual([undefined, '', 0])
})
