import { readJsonString } from '../../../shared/json'
import type { RecordType } from '../../../shared/record'
import { OwnedBox } from '../../core/OwnedBox'
import { storedKeys } from '../../core/StoreBox'
import { single } from '../../core/single'
import { Unsaved } from '../../core/Unsaved'
import { draftsFolder, removePhoneFolder } from '../../host/phoneFiles'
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

/** Beside the name of its owner. */
export const hasUnsaved = () => storedKeys(store()).length > 1

export const forgetUnsaved = () => store().forgetOwner()

/** For what the store has no room for. */
export const unsavedFolder = () => folderOf(owner())

/** Of whoever is signed in, found again under the same name. */
export const unsaved = <Value>(name: string, type: RecordType<Value>) => new Unsaved(ownStore, name, type)

export const unsavedText = (name: string) =>
  new Unsaved(ownStore, name, {
    fromJson: (json) => readJsonString(json, 'text'),
    toJson: (text: string) => ({ text }),
  })
