import { jsonMapOf } from '../../../../shared/json'
import { objectOf, record, strict, type ValueOf } from '../../../../shared/record'
import { ImportSummaryModel } from '../../../../shared/records/billFile'
import { keepPhoneFile, readPhoneFile, removePhoneFile } from '../../../host/phoneFiles'
import { unsavedFolder } from '../../account/unsaved'
import { CheckedBills } from '../CheckedBills'
import { editedBill } from './importedBills'

/** What was found in a bill file. */
export const FoundBills = record({
  id: strict.text,
  sourceName: strict.text,
  summary: objectOf(ImportSummaryModel),
})
export type FoundBills = ValueOf<typeof FoundBills>

const fileName = 'import.json'
const place = () => `${unsavedFolder()}/${fileName}`

export const checksOf = ({ id }: FoundBills) => new CheckedBills({ way: 'import', id, edit: editedBill })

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
