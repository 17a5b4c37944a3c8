import { readJsonDouble } from '../json'
import {
  type Field,
  lenient,
  listOf,
  optionalObjectOf,
  partOf,
  type RecordType,
  record,
  strict,
  type ValueOf,
} from '../record'
import { ReportAnalysisStatus } from './reportAnalysisStatus'

export const WordCloudWordModel = record({ name: lenient.text, weight: lenient.int })
export type WordCloudWordModel = ValueOf<typeof WordCloudWordModel>

export const WordCloudModel = record({
  list: listOf(WordCloudWordModel),
  /** With too few bills for any words: how many it takes to have more. */
  count: lenient.int,
})
export type WordCloudModel = ValueOf<typeof WordCloudModel>

const filledTexts: Field<string[]> = {
  read: (json, key) =>
    Array.isArray(json[key]) ? (strict.optionalTexts.read(json, key) ?? []).filter(Boolean) : [],
  write: (texts) => texts,
}

/** "self" is the owner of the report. */
const OwnersFeaturesModel = record({
  flow_count: lenient.int,
  other_avatar: lenient.text,
  other_title: lenient.text,
  self_avatar: lenient.text,
  self_title: lenient.text,
  self_features: filledTexts,
  other_features: filledTexts,
  word_cloud: optionalObjectOf(WordCloudModel),
})

/** Avatars and titles from the side of who reads it; the lists of features stay as the owner has them. */
export interface ReportFeaturesModel extends ValueOf<typeof OwnersFeaturesModel> {
  /** Those of who reads it and of the partner in turn. */
  mergedFeatures: string[]
}

export const featuresFor = (isOwn: boolean): RecordType<ReportFeaturesModel> => ({
  fromJson(json) {
    const features = OwnersFeaturesModel.fromJson(json)
    const { self_features, other_features } = features
    if (isOwn) return { ...features, mergedFeatures: alternately(self_features, other_features) }
    return {
      ...features,
      self_avatar: features.other_avatar,
      self_title: features.other_title,
      other_avatar: features.self_avatar,
      other_title: features.self_title,
      mergedFeatures: alternately(other_features, self_features),
    }
  },
  toJson: OwnersFeaturesModel.toJson,
})

function alternately(first: string[], second: string[]): string[] {
  const length = Math.max(first.length, second.length)
  return Array.from({ length }, (_, index) => [first[index], second[index]])
    .flat()
    .filter((text) => text !== undefined)
}

const percent: Field<number> = {
  read: (json, key) => Math.min(Math.max(readJsonDouble(json, key), 0), 100),
  write: (value) => value,
}

/** What one category came to in the month. */
export const ReportCategoryStatModel = record({
  /** cents */
  amount: lenient.int,
  amount_type_icon: lenient.text,
  amount_type_name: lenient.text,
  count: lenient.int,
  proportion: percent,
  environment_desc: lenient.text,
  expense_desc: lenient.text,
})
export type ReportCategoryStatModel = ValueOf<typeof ReportCategoryStatModel>

export const ReportPartModel = record({ desc: lenient.text, detail: listOf(ReportCategoryStatModel) })
export type ReportPartModel = ValueOf<typeof ReportPartModel>

/** Something to do next, and the page where it is done. */
export const ReportActionModel = record({
  button: lenient.text,
  desc: lenient.text,
  route: lenient.text,
  title: lenient.text,
})
export type ReportActionModel = ValueOf<typeof ReportActionModel>

const reportFor = (isOwn: boolean) =>
  record({
    id: lenient.int,
    /** cents, as `expense` */
    income: lenient.int,
    expense: lenient.int,
    month: lenient.int,
    /** The month's bills have changed since. */
    can_update: lenient.flag,
    /** Whose report it is. */
    user_id: lenient.int,
    year: lenient.int,
    part_1: partOf(featuresFor(isOwn)),
    part_2: partOf(ReportPartModel),
    part_3: listOf(ReportActionModel),
  })
export type MonthlyReportModel = ValueOf<ReturnType<typeof reportFor>>

/** What a month's bills say about the two, as this user reads it. */
export const monthlyReportFor = (userId: number | null): RecordType<MonthlyReportModel> => ({
  fromJson: (json) => reportFor(userId !== null && json.user_id === userId).fromJson(json),
  toJson: reportFor(true).toJson,
})

const status: Field<ReportAnalysisStatus> = {
  read: (json, key) =>
    ReportAnalysisStatus.members.find(({ value }) => value === json[key]) ?? ReportAnalysisStatus.uknown,
  write: ({ value }) => value,
}

/** A month in the list of reports. */
export const ReportUnlockModel = record({
  can_unlock: lenient.flag,
  /** There is a report to read. */
  is_open: lenient.flag,
  year: lenient.int,
  month: lenient.int,
  /** What is missing while it can't be made. */
  unlock_tips: lenient.text,
  word_cloud: optionalObjectOf(WordCloudModel),
  self_title: lenient.text,
  other_title: lenient.text,
  state: status,
})
export type ReportUnlockModel = ValueOf<typeof ReportUnlockModel>

export const ReportListModel = record({ list: listOf(ReportUnlockModel) })
export type ReportListModel = ValueOf<typeof ReportListModel>
