import { readJsonString } from '../../../shared/json'
import type { RecordType } from '../../../shared/record'
import { OwnedBox } from '../../core/OwnedBox'
import { storedKeys } from '../../core/StoreBox'
import { single } from '../../core/single'
import { journalsStore } from '../../core/stores'
import { Unsaved } from '../../core/Unsaved'
import { draftsFolder, removePhoneFolder } from '../../host/phoneFiles'
import { hasFeedbackDraft, sopStore } from '../feedback/SopStore'
import { hasJournalDraft } from '../journal/journalStore'
import { claimPlace } from './claimPlace'
import { userService } from './UserService'

const folderOf = (owner: string) => `${draftsFolder}/unsaved/${owner}`

class UnsavedStore extends OwnedBox {
  protected override leaveOwner(former: string): void {
    removePhoneFolder(folderOf(former)).catch(() => {})
  }
}

const store = single(() => new UnsavedStore('unsaved.store'))
const owner = () => String(userService().currentUserId() ?? '')
const ownStore = () => store().belongTo(owner())

/** A half-written report and a note for the diary lie beside the rest. */
export const hasUnsaved = () =>
  // The name of its owner is always there.
  storedKeys(store()).length > 1 || hasFeedbackDraft() || hasJournalDraft()

export function forgetUnsaved(): void {
  for (const box of [store(), sopStore(), journalsStore()]) box.forgetOwner()
}

/** For what the store has no room for. */
export const unsavedFolder = () => folderOf(owner())

/** Of whoever is signed in, found again under the same name. */
export const unsaved = <Value>(name: string, type: RecordType<Value>) => new Unsaved(ownStore, name, type)

/** Its place is such a name. */
export const claimUnsaved = (name: string) => claimPlace(name, ownStore())

export const unsavedText = (name: string) =>
  new Unsaved(ownStore, name, {
    fromJson: (json) => readJsonString(json, 'text'),
    toJson: (text: string) => ({ text }),
  })
