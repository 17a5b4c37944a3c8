import { ButlerInfo } from '../../../shared/records/butler'
import { getStoreValue, removeStoreValue, StoreBox, setStoreValue } from '../../core/StoreBox'
import { single } from '../../core/single'
import { readStoredRecord } from '../../core/stores'

const infoKey = 'butler_detail_info'
/** ms since the epoch */
const savedAtKey = 'butler_saved_at'

/** The butler as the server has last told of it. */
export class ButlerStore extends StoreBox {
  constructor() {
    super('butler.store')
  }

  /** An egg has gone on hatching since it was saved. */
  readSavedButlerInfo(): ButlerInfo | null {
    const saved = readStoredRecord(this, infoKey, ButlerInfo)
    if (!saved) return null
    const seconds = Math.trunc((Date.now() - getStoreValue(Date.now(), savedAtKey, this)) / 1000)
    return { ...saved, hatch_time: Math.max(0, saved.hatch_time - Math.max(0, seconds)) }
  }

  saveButlerInfo(info: ButlerInfo): void {
    setStoreValue(ButlerInfo.toJson(info), infoKey, this)
    setStoreValue(Date.now(), savedAtKey, this)
  }

  removeSavedButlerInfo(): void {
    removeStoreValue(infoKey, this)
  }
}

export const butlerStore = single(() => new ButlerStore())
