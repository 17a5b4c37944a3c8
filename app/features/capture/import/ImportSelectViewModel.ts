import { ImportSummaryModel } from '../../../../shared/records/billFile'
import { generateCompactUuid } from '../../../../shared/records/message'
import { appEventBus } from '../../../core/AppEventBus'
import { trackEvent } from '../../../core/analytics'
import { BaseViewModel } from '../../../core/BaseViewModel'
import { manifestValue } from '../../../core/manifest'
import { Observable } from '../../../core/Observable'
import { getOnlineConfig } from '../../../core/onlineConfig'
import { appRouter } from '../../../core/router'
import { toWebRoute } from '../../../core/webRoute'
import { pickFile } from '../../../host/filePicker'
import { requestPermission } from '../../../host/permissions'
import { readPhoneFile } from '../../../host/phoneFiles'
import { apiPost } from '../../../net/apiRequest'
import { showCustomMessageDialog } from '../../../ui/dialogs/CustomMessageDialog'
import { whileLoading } from '../../../ui/loading'
import { photoPermissionForDevice } from '../../../ui/permissions/photoPermission'
import { isGranted } from '../../../ui/permissions/requestPermissionWithGuide'
import { showToast } from '../../../ui/toast'
import { ImportFileEvent } from '../importFile'
import { importScope } from './ImportResultHolder'
import type { ImportSource } from './importSources'
import { trackImportBillAction } from './trackImport'
import { checksOf, findUncheckedBills, keepFoundBills } from './unsavedImport'

/** A bill file and the app that it comes from. */
export class ImportSelectViewModel extends BaseViewModel {
  readonly selectedSource = new Observable<ImportSource | null>(null)
  private readonly holder = this.share(importScope)
  /** Its path on the phone; empty before there is one. */
  readonly pickedFile = this.holder.filePath

  constructor(initialFilePath: string) {
    super()
    if (initialFilePath) this.pickedFile.value = initialFilePath
  }

  override initViewModel(): void {
    this.watchObservables([this.selectedSource])
    this.keep(
      // It outlives this page.
      this.pickedFile.subscribe(this.safeNotifyListeners),
      appEventBus().subscribeEvent(
        ImportFileEvent,
        ({ filePath }) => {
          this.pickedFile.value = filePath
          this.holder.hasNextFile = true
        },
        // Both layouts of the page may be open.
        `ImportSelectViewModel${generateCompactUuid()}`,
      ),
    )
    trackEvent('manage_import_bill_show')
    void this.settleLastFile()
  }

  get canImport(): boolean {
    return this.pickedFile.value !== '' && this.selectedSource.hasValue
  }

  get fileName(): string {
    return this.pickedFile.value.replace(/^.*\//, '')
  }

  selectSource(source: ImportSource): void {
    this.selectedSource.value = source
  }

  clearPickedFile(): void {
    this.pickedFile.value = ''
  }

  /** One that is picked already has to be put away first. */
  async pickImportFile(): Promise<void> {
    if (this.pickedFile.value || !(await mayReadFiles())) return
    const path = await pickFile(['csv', 'xlsx', 'xls'])
    if (path) this.pickedFile.value = path
  }

  openShareGuide(): void {
    void appRouter().push('/import/help')
    trackEvent('manage_import_bill', { action_detail: '点击查看教程' })
  }

  openExportTutorial(): Promise<void> {
    const shipped = `${manifestValue('web/url')}/index.html?mxredirect=/export_bills`
    const route = toWebRoute(getOnlineConfig('export_bill_tutorial', shipped))
    return appRouter().push(`${route}&title=各平台账单导出教程`)
  }

  async startFileImport(): Promise<void> {
    const source = this.selectedSource.valueOrNull
    const reading = this.readFile(source)
    trackImportBillAction('开始导入', source?.name ?? '')
    await reading
  }

  private async readFile(source: ImportSource | null): Promise<void> {
    if (!source) return showToast('请选择一下导入来源')
    if (!this.pickedFile.value) return showToast('还没有选择文件哦~')
    if (!(await this.settleLastFile())) return
    const file = await readPhoneFile(this.pickedFile.value).catch(() => null)
    if (!file) return showToast('文件已不在手机上，请重新选择')
    this.holder.hasNextFile = false
    const form = new FormData()
    form.set('app', source.value)
    form.set('file', file)
    const reply = await whileLoading(() => apiPost('/api/flows/import', form, ImportSummaryModel))
    const summary = reply.dataOnSuccess
    trackImportBillAction(summary ? '解析文件成功' : '解析文件失败', source.name)
    if (!summary || this.disposed) return
    this.holder.found = { id: generateCompactUuid(), sourceName: source.name, summary }
    void keepFoundBills(this.holder.found)
    void appRouter().push('/import/import_result')
  }

  /**
   * The app may have ended while somebody was checking the bills of a file: another one would take their place. True
   * once none are left.
   */
  private async settleLastFile(): Promise<boolean> {
    const found = await findUncheckedBills()
    if (!found) return true
    const goesOn = await showCustomMessageDialog(
      {
        title: '是否继续导入',
        content: '上次的账单文件还没有导入完，是否继续',
        confirmText: '继续',
        cancelText: '不继续',
        buttons: 'both',
      },
      { keepSingle: true },
    )
    // Put away without an answer.
    if (goesOn === undefined || this.disposed) return false
    if (!goesOn) {
      checksOf(found).forget()
      return true
    }
    this.holder.found = found
    // One that another app has handed over is picked already, and waits.
    this.holder.hasNextFile = this.pickedFile.value !== ''
    void appRouter().push('/import/import_result')
    return false
  }
}

async function mayReadFiles(): Promise<boolean> {
  const permission = photoPermissionForDevice()
  if (await isGranted(permission)) return true
  const isConfirmed = await showCustomMessageDialog({
    title: '请前往打开文件权限管理',
    content: '啾朵口袋读取系统的文件时，将要使用您的文件管理权限，以供正常上传账单文件。',
    buttons: 'both',
    confirmText: '前往',
  })
  if (!isConfirmed) return false
  await requestPermission(permission)
  return isGranted(permission)
}
