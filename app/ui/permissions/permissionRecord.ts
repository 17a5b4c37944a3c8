import { type JsonObject, readJsonInt } from '../../../shared/json'
import { type StoreBox, setStoreValue } from '../../core/StoreBox'
import { readStoredRecord } from '../../core/stores'

const recordKey = 'permission'

/** The phone's last answer to each permission, by the permission's number. */
const answers = (box: StoreBox) =>
  readStoredRecord<JsonObject>(box, recordKey, { fromJson: (json) => json }) ?? {}

/** 0 for a permission that was never asked, as for one denied the last time. */
export function readPermissionState(box: StoreBox, permission: string): number {
  return readJsonInt(answers(box), permission)
}

export function savePermissionState(box: StoreBox, permission: string, status: number): void {
  setStoreValue({ ...answers(box), [permission]: status }, recordKey, box)
}
