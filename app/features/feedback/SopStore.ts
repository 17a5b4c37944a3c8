import { isJsonObject, readJsonString } from '../../../shared/json'
import { type FeedbackBizModel, SubmitType } from '../../../shared/records/feedback'
import { ValueNotifier } from '../../core/Observable'
import { OwnedBox } from '../../core/OwnedBox'
import { hasStoreValue, readStoreJsonMap, type StoreBox } from '../../core/StoreBox'
import { single } from '../../core/single'
import { removePhoneFile } from '../../host/phoneFiles'
import { sopConfig } from './SopHostConfig'

/** Under which the draft of a kind of report lies. */
export const draftKeyOf = (kind: string) => `${kind}_sop`

/** What the phone keeps of help and feedback: unsent reports, and whether an answer waits. */
class SopStore extends OwnedBox {
  /** Somebody hasn't looked at an answer to a report yet. */
  readonly hasNewReply = new ValueNotifier(false)
  /** How often the answers were looked at since the start. */
  timesRead = 0
  /** The kind of report whose draft was read or written last. */
  currentKind: string | null = null
  categoriesCache: FeedbackBizModel[] = []

  constructor() {
    super('mx_sop_store')
  }

  protected override leaveOwner(): void {
    for (const { name } of SubmitType.members) void removeFiles(filesOfDraft(this, draftKeyOf(name)))
    this.hasNewReply.value = false
  }
}

const store = single(() => new SopStore())

export const sopStore = () => store().belongTo(sopUserId())

/** A report that was begun and not sent. */
export const hasFeedbackDraft = () =>
  SubmitType.members.some(({ name }) => hasStoreValue(draftKeyOf(name), sopStore()))

/** Empty when nobody is signed in. */
export const sopUserId = (): string => sopConfig().currentUserId?.() ?? ''

/** Where the phone keeps them. A draft that can't be read has none. */
export function filesOfDraft(box: StoreBox, key: string): string[] {
  try {
    const { sopFiles } = readStoreJsonMap(box, key)
    const files = Array.isArray(sopFiles) ? sopFiles.filter(isJsonObject) : []
    return files.map((file) => readJsonString(file, 'file_image')).filter(Boolean)
  } catch {
    return []
  }
}

export async function removeFiles(paths: readonly string[]): Promise<void> {
  await Promise.all(paths.map((path) => removePhoneFile(path).catch(() => {})))
}
