import { dateTimeText } from '../../../../shared/dates'
import { enumeration, type MemberOf } from '../../../../shared/enumeration'
import { ReportAnalysisStatus } from '../../../../shared/records/reportAnalysisStatus'
import { Observable } from '../../../core/Observable'
import { single } from '../../../core/single'

/** How the server refuses the report of a month with too few bills. A dialog says what to do about it. */
export const tooFewBills = 10001

export const ObservableChangeKind = enumeration('ObservableChangeKind', {
  init: { label: '初始化' },
  assigned: { label: '赋值' },
})

class ObservableChange<Value> {
  readonly time = new Date()

  constructor(
    readonly alias: string,
    readonly value: Value,
    readonly kind: MemberOf<typeof ObservableChangeKind>,
  ) {}

  toString(): string {
    const { alias, value, kind, time } = this
    const text = typeof value === 'object' ? JSON.stringify(value) : value
    return ` 数据类型: ${typeof value} | 设置的别名: ${alias} | 数据: ${text} | 动作标签: ${kind.label} | 时间: ${dateTimeText(time)}`
  }
}

/** Remembers all that it was. */
class RecordedObservable<Value> extends Observable<Value> {
  readonly history: ObservableChange<Value>[]

  constructor(
    private readonly alias: string,
    value: Value,
  ) {
    super(value)
    this.history = [new ObservableChange(alias, value, ObservableChangeKind.init)]
  }

  protected override post(value: Value): void {
    this.history.push(new ObservableChange(this.alias, value, ObservableChangeKind.assigned))
    super.post(value)
  }
}

export interface ReportStatusRecord {
  year: number
  month: number
  status: ReportAnalysisStatus
}

export const noReportStatus: ReportStatusRecord = { year: 0, month: 0, status: ReportAnalysisStatus.uknown }

/** The report that is being made on this phone, for all pages that show how far it is. */
export const reportAnalysisState = single(() => ({
  status: new RecordedObservable('status', noReportStatus),
  progress: new RecordedObservable('progress', 0),
}))

export function resetReportAnalysisState(): void {
  reportAnalysisState().status.value = noReportStatus
  reportAnalysisState().progress.value = 0
}

/** The pages of the monthly report are withdrawn. Developers can open them, until the next start. */
export const monthlyReportPages = single(() => ({ areOpen: false }))
