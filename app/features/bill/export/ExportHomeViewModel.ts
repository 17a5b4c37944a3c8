import { daysBetween, formatDate } from '../../../../shared/dates'
import { trackEvent } from '../../../core/analytics'
import { BaseViewModel } from '../../../core/BaseViewModel'
import { getLogger } from '../../../core/log'
import { Observable } from '../../../core/Observable'
import { keepPhoneFile } from '../../../host/phoneFiles'
import { shareFiles } from '../../../host/shareFiles'
import { netRequest } from '../../../net/apiRequest'
import { whileLoading } from '../../../ui/loading'
import { showMonthPicker } from '../../../ui/pickers/DateWheelPicker'
import { type Rect, rectOnPhone, screenHeight, screenWidth } from '../../../ui/screen'
import { showToast } from '../../../ui/toast'

const log = getLogger('ExportHomeViewModel')
const folder = '/export'

interface ExportedFile {
  path: string
  content: Blob
}

/** Hands the bills of a period to another app, as a spreadsheet. */
export class ExportHomeViewModel extends BaseViewModel {
  readonly startDate = new Observable(aMonthBefore(new Date()))
  readonly endDate = new Observable(new Date())

  override initViewModel(): void {
    this.watchObservables([this.startDate, this.endDate])
    trackEvent('manage_export_show')
  }

  pickDate(date: Observable<Date>): Promise<void> {
    const pattern = 'yyyy.MM.dd'
    return showMonthPicker({
      withDay: true,
      pattern,
      initialText: formatDate(date.value, pattern),
      onPicked(picked) {
        date.value = picked
      },
    })
  }

  /** `button` is where the share sheet opens from. */
  async exportAndShareBills(button: Element | null): Promise<void> {
    const days = daysBetween(formatDate(this.startDate.value), formatDate(this.endDate.value)) + 1
    if (days < 1) return showToast('结束时间不能小于开始时间')
    const origin = shareOriginRect(button)
    const file = await whileLoading(() => this.exportBillsToFile())
    if (!file) return showToast('导出失败~')
    if ((await linesOf(file.content)) < 2) return showToast('所选日期范围无可导出数据')
    trackEvent('manage_export_suc', { day: days })
    try {
      await shareFiles([file.path], origin)
    } catch (error) {
      const { x, y, width, height } = origin
      log.severe(
        `share export file failure, path=${file.path}, origin=${[x, y, width, height].join(' ')}`,
        error,
      )
      showToast('导出失败~')
    }
  }

  /** None when anything went wrong. */
  private async exportBillsToFile(): Promise<ExportedFile | null> {
    const [start_date, end_date] = [formatDate(this.startDate.value), formatDate(this.endDate.value)]
    try {
      const { status, headers, data } = await netRequest({
        method: 'GET',
        path: '/api/flows/export',
        query: { start_date, end_date },
        extras: { isFile: true },
      })
      if (status !== 200) throw new Error(`status ${status}`)
      // A refusal comes as JSON.
      const isFile = headers['content-type']?.includes('text/csv') && data instanceof Blob
      if (!isFile) throw new Error('Illegal content-type')
      const named = headers['content-disposition']?.split('filename=')[1]?.replaceAll('"', '')
      const path = await keepPhoneFile(data, named ?? `tumo_${start_date}_${end_date}.csv`, folder)
      log.info(`export file success: ${path}`)
      return { path, content: data }
    } catch (error) {
      log.severe('export failure', error)
      return null
    }
  }
}

/** The same day; one that the month lacks counts on into the next. */
const aMonthBefore = (day: Date) => new Date(day.getFullYear(), day.getMonth() - 1, day.getDate())

/** The break at the end opens no new one. */
const linesOf = async (file: Blob) => (await file.text()).trimEnd().split(/\r\n|[\r\n]/).length

function shareOriginRect(button: Element | null): Rect {
  const rect = button && rectOnPhone(button)
  if (rect && rect.width > 0 && rect.height > 0) return rect
  const [width, height] = [screenWidth(), screenHeight()]
  return width > 0 && height > 0 ? { x: 0, y: 0, width, height } : { x: 0, y: 0, width: 1, height: 1 }
}
