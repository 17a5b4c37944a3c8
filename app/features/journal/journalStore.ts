import { formatDate } from '../../../shared/dates'
import { isJsonObject, type JsonObject, readJsonMap } from '../../../shared/json'
import { JournalNoteModel, PairDayStatusModel } from '../../../shared/records/journal'
import {
  clearStoreBox,
  getStoreValue,
  removeStoreValue,
  type StoreBox,
  setStoreValue,
  tryStoreValue,
} from '../../core/StoreBox'
import { journalsStore, readStoredRecord } from '../../core/stores'
import { userService } from '../account/UserService'
import { userStore } from '../account/UserStore'

const draftKey = 'journals_draft'
const todayKey = 'journals_today'
const monthKey = 'journals_by_month'

/** What lies in it is one person's, of one pairing: whoever uses the phone next finds it empty. */
function ownBox(): StoreBox {
  const box = journalsStore()
  const owner = `${userService().currentUserId() ?? 0} ${userStore().readMatchInfo()?.id ?? 0}`
  if (getStoreValue('', 'owner', box) !== owner) {
    clearStoreBox(box)
    setStoreValue(owner, 'owner', box)
  }
  return box
}

/** The one check-in that was left half-written. */
export function loadJournalDraft(): JournalNoteModel | null {
  const draft = {
    fromJson: (json: JsonObject) => (Object.keys(json).length > 0 ? JournalNoteModel.fromJson(json) : null),
  }
  return readStoredRecord(ownBox(), draftKey, draft)
}

/** False when the phone has no room for it. */
export function storeJournalDraft(draft: JournalNoteModel): boolean {
  return tryStoreValue(JournalNoteModel.toJson(draft), draftKey, ownBox())
}

export function clearJournalDraft(): void {
  removeStoreValue(draftKey, ownBox())
}

/** How both wallets are today, as far as this phone knows. */
export function todayPairDayStatus(): PairDayStatusModel {
  const today = {
    fromJson: (json: JsonObject) =>
      PairDayStatusModel.fromJson(json.date === formatDate(new Date()) ? json : {}),
  }
  return readStoredRecord(ownBox(), todayKey, today) ?? PairDayStatusModel.fromJson({})
}

export function storeTodayJournalStatus(status: PairDayStatusModel): void {
  const today = { ...PairDayStatusModel.toJson(status), date: formatDate(new Date()) }
  setStoreValue(today, todayKey, ownBox())
}

/** Day by day, of the month that was loaded last, such as "2026-12"; another one has none. */
export function readJournalMonth(month: string): (PairDayStatusModel | null)[] {
  const days = {
    fromJson: (months: JsonObject) =>
      Object.values(readJsonMap(months, month)).map((day) =>
        isJsonObject(day) ? PairDayStatusModel.fromJson(day) : null,
      ),
  }
  return readStoredRecord(ownBox(), monthKey, days) ?? []
}

/** What the server has anyway. A draft waits for its author. */
export function forgetJournals(): void {
  for (const key of [todayKey, monthKey]) removeStoreValue(key, journalsStore())
}

export function storeJournalMonth(month: string, days: JsonObject): void {
  setStoreValue({ [month]: days }, monthKey, ownBox())
}
