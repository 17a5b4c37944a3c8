import { formatDate } from '../../../../shared/dates'
import { enumeration, type MemberOf } from '../../../../shared/enumeration'
import { jsonMapOf, readJsonInt, readJsonString } from '../../../../shared/json'

/** Whose wallet a page shows. */
export const JournalOwner = enumeration('JournalOwner', { self: {}, ta: {}, other: {} })
export type JournalOwner = MemberOf<typeof JournalOwner>

/** Where somebody came from. */
export const JournalEntrySource = enumeration('JournalEntrySource', {
  dialog: { label: '状态选择弹窗' },
  home: { label: '首页打卡' },
  history: { label: '历史状态页打卡' },
  other: { label: '默认值' },
})
export type JournalEntrySource = MemberOf<typeof JournalEntrySource>

/** What the page of one day's status is opened with. */
export interface JournalCheckInArguments {
  date: string
  title: string
  image: string
  /** Of the status that was just picked; 0 without one. */
  id: number
  type: JournalOwner
  from: JournalEntrySource
}

export const checkInPath = '/journals_calendar/status/sign'

export function readJournalCheckInArguments(extra: unknown): JournalCheckInArguments {
  const given = jsonMapOf(extra)
  return {
    date: readJsonString(given, 'date') || formatDate(new Date()),
    title: readJsonString(given, 'title'),
    image: readJsonString(given, 'image'),
    id: readJsonInt(given, 'id'),
    type: JournalOwner.members.find((owner) => owner === given.type) ?? JournalOwner.other,
    from: JournalEntrySource.members.find((source) => source === given.from) ?? JournalEntrySource.other,
  }
}
