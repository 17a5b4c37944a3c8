import { enumeration, type MemberOf } from '../enumeration'

/** How far the report of a month is. */
export const ReportAnalysisStatus = enumeration('ReportAnalysisStatus', {
  uknown: { value: 0 },
  creating: { value: 1 },
  updating: { value: 2 },
  success: { value: 3 },
  failed: { value: 4 },
})
export type ReportAnalysisStatus = MemberOf<typeof ReportAnalysisStatus>
