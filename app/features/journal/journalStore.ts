import { formatDate } from '../../../shared/dates'
import { isJsonObject, type JsonObject, readJsonMap } from '../../../shared/json'
import { JournalNoteModel, PairDayStatusModel } from '../../../shared/records/journal'
import { removeStoreValue, setStoreValue } from '../../core/StoreBox'
import { journalsStore, readStoredRecord } from '../../core/stores'
import { Unsaved } from '../../core/Unsaved'
import { claimPlace, filledPlaces } from '../account/claimPlace'
import { userService } from '../account/UserService'

const todayKey = 'journals_today'
const monthKey = 'journals_by_month'
const draftKey = 'journals_draft'

/** What lies in it is one person's. */
const ownBox = () => journalsStore().belongTo(String(userService().currentUserId() ?? ''))

/** A check-in that was left half-written. There is one, unless several windows were open. */
export const journalDraft = (place = draftKey) =>
  new Unsaved<JournalNoteModel>(ownBox, place, JournalNoteModel)

export const claimJournalDraft = () => claimPlace(draftKey, ownBox())

export const hasJournalDraft = () => filledPlaces(draftKey, ownBox()).length > 0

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

/** What the server has anyway, the partner's words among it. A draft waits for its author, in whatever match. */
export function forgetJournals(): void {
  for (const key of [todayKey, monthKey]) removeStoreValue(key, journalsStore())
}

export function storeJournalMonth(month: string, days: JsonObject): void {
  setStoreValue({ [month]: days }, monthKey, ownBox())
}
