import { enumeration, type MemberOf } from '../../../../shared/enumeration'

/** The pages of a month's report, as analytics call them. */
export const AnalyzeReportPageTrack = enumeration('AnalyzeReportPageTrack', {
  intro: { label: '总览' },
  cate: { label: '分类1' },
  cateDetail: { label: '分类2' },
  suggest: { label: '建议' },
})
export type AnalyzeReportPageTrack = MemberOf<typeof AnalyzeReportPageTrack>
