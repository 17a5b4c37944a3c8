import { isJsonObject, type JsonObject, jsonMapOf, readJsonInt, readJsonList } from '../../../../shared/json'
import { objectOf, record, strict, type ValueOf } from '../../../../shared/record'
import { BookedMarksModel, ImportSummaryModel } from '../../../../shared/records/billFile'
import { keepPhoneFile, readPhoneFile, removePhoneFile } from '../../../host/phoneFiles'
import { apiPost } from '../../../net/apiRequest'
import { unsavedFolder } from '../../account/unsaved'
import { CheckedBills } from '../CheckedBills'

/** What was found in a bill file. */
export const FoundBills = record({
  id: strict.text,
  sourceName: strict.text,
  summary: objectOf(ImportSummaryModel),
})
export type FoundBills = ValueOf<typeof FoundBills>

const fileName = 'import.json'
const place = () => `${unsavedFolder()}/${fileName}`

export const checksOf = ({ id }: FoundBills) => new CheckedBills('import', id)

/** A year of bills is more than the store of this phone takes. */
export async function keepFoundBills(found: FoundBills): Promise<void> {
  await keepPhoneFile(new Blob([JSON.stringify(FoundBills.toJson(found))]), fileName, unsavedFolder()).catch(
    () => {},
  )
}

/** Those that somebody was checking when the app ended. */
export async function findUncheckedBills(): Promise<FoundBills | null> {
  const found = await readFoundBills().catch(() => null)
  if (!found || checksOf(found).isBegun) return found
  removePhoneFile(place()).catch(() => {})
  return null
}

async function readFoundBills(): Promise<FoundBills> {
  const file = await readPhoneFile(place())
  return FoundBills.fromJson(jsonMapOf(JSON.parse(await file.text())))
}

/** What was typed into the book since then isn't picked any more. Without an answer all stays as it was left. */
export async function markAnew(found: FoundBills): Promise<FoundBills> {
  const flowsOf = (day: JsonObject) => readJsonList(day, 'flows').filter(isJsonObject)
  const days = found.summary.list ?? []
  const list = days.flatMap(flowsOf).map((flow) => ({
    flow_type: flow.flow_type,
    amount: Math.abs(readJsonInt(flow, 'amount')),
    datetime: flow.datetime,
  }))
  const reply = await apiPost('/api/flows/import/check', { list }, BookedMarksModel)
  const marks = reply.dataOnSuccess?.list
  if (!marks) return found
  const marked = (flow: JsonObject): JsonObject => {
    const mark = marks.shift()
    if (flow.in_book || !(mark?.in_book || mark?.doubt)) return flow
    return { ...flow, ...mark, doubt: mark.doubt || flow.doubt }
  }
  const summary = { ...found.summary, list: days.map((day) => ({ ...day, flows: flowsOf(day).map(marked) })) }
  const now = { ...found, summary }
  await keepFoundBills(now)
  return now
}
