import { formatDate, parseLocalDateTime } from '../../../shared/dates'
import { type Field, lenient, optionalListOf, record, required, strict } from '../../../shared/record'
import { SopFileType, type SubmitType } from '../../../shared/records/feedback'
import { getLogger } from '../../core/log'
import { removeStoreValue, tryStoreValue } from '../../core/StoreBox'
import { readStoredRecord } from '../../core/stores'
import { keepDraftFile, readPhoneFile } from '../../host/phoneFiles'
import type { FeedbackDraftFile } from './SopHostConfig'
import { draftKeyOf, filesOfDraft, removeFiles, sopStore } from './SopStore'

/** What stands in a report that isn't sent yet. */
export interface FeedbackDraft {
  category: string | null
  /** When it happened. */
  date: Date | null
  desc: string
  files: readonly FeedbackDraftFile[]
  /** Under which the report goes out, also the next time. */
  requestId?: string
}

const fileType: Field<SopFileType> = {
  read(json, key) {
    const name = strict.optionalText.read(json, key) ?? SopFileType.image.name
    const type = SopFileType.members.find((member) => member.name === name)
    if (!type) throw new TypeError(`"${key}" is no kind of file: ${name}`)
    return type
  },
  write: ({ name }) => name,
}

const StoredDraft = record({
  sopFiles: required(
    optionalListOf(
      record({ file_image: required(strict.text), thumbnail: lenient.ints, file_type: fileType }),
    ),
  ),
  category: strict.optionalText,
  date: strict.optionalText,
  desc: strict.text,
  requestId: lenient.text,
})

/** None when it can't be read. Its files come a moment later; one that is gone is left out. */
export function loadFeedbackDraft(
  kind: SubmitType,
): (Omit<FeedbackDraft, 'files'> & { files: Promise<FeedbackDraftFile[]> }) | null {
  const store = sopStore()
  store.currentKind = kind.name
  const draft = readStoredRecord(store, draftKeyOf(kind.name), StoredDraft)
  if (!draft) return null
  const { category, date, desc, requestId, sopFiles } = draft
  const files = sopFiles.map(async ({ file_image: path, thumbnail, file_type }) => {
    const file = await readPhoneFile(path).catch(() => null)
    const picture = thumbnail.length > 0 ? new Blob([Uint8Array.from(thumbnail)]) : null
    return file ? [{ file, thumbnail: picture, fileType: file_type, path }] : []
  })
  return {
    category,
    date: parseLocalDateTime(date ?? ''),
    desc,
    requestId,
    files: Promise.all(files).then((found) => found.flat()),
  }
}

/** False when the phone has no room for it: then the earlier draft stays. */
export async function saveFeedbackDraft(kind: SubmitType, draft: FeedbackDraft): Promise<boolean> {
  const { category, date, desc, files, requestId = '' } = draft
  const [store, key] = [sopStore(), draftKeyOf(kind.name)]
  store.currentKind = kind.name
  getLogger('mx_sop').fine(`save ${key}`)
  const earlier = filesOfDraft(store, key)
  const kept: string[] = []
  try {
    const sopFiles = []
    for (const media of files) {
      const { file, thumbnail, fileType, path } = media
      const file_image = path && earlier.includes(path) ? path : await keepDraftFile(file)
      media.path = file_image
      kept.push(file_image)
      const bytes = thumbnail && [...new Uint8Array(await thumbnail.arrayBuffer())]
      sopFiles.push({ file_image, thumbnail: bytes, file_type: fileType.name })
    }
    const when = date && formatDate(date, 'yyyy-MM-ddTHH:mm:ss.000')
    const written = { sopFiles, category, date: when, desc, requestId }
    if (!tryStoreValue(written, key, store)) throw new Error('no room')
  } catch {
    await removeFiles(kept.filter((path) => !earlier.includes(path)))
    return false
  }
  await removeFiles(earlier.filter((path) => !kept.includes(path)))
  return true
}

/** `kind` is the name of a `SubmitType`. */
export function removeFeedbackDraft(kind: string): void {
  const [store, key] = [sopStore(), draftKeyOf(kind)]
  void removeFiles(filesOfDraft(store, key))
  removeStoreValue(key, store)
}
