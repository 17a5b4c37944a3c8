import { enumeration, type MemberOf } from '../../../shared/enumeration'

/** The kinds of uploaded files, each with the largest size that is taken when the caller names none. */
export const FileType = enumeration('FileType', {
  audio: { maxSizeMb: 10 },
  image: { maxSizeMb: 50 },
  video: { maxSizeMb: 100 },
  zip: { maxSizeMb: 100 },
  other: { maxSizeMb: 10 },
})
export type FileType = MemberOf<typeof FileType>
