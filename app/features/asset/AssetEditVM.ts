import { formatPlaceholders } from '../../../shared/placeholders'
import { AssetAccountModel, AssetTypeListModel } from '../../../shared/records/asset'
import { generateCompactUuid } from '../../../shared/records/message'
import { appEventBus } from '../../core/AppEventBus'
import { centsOfYuan } from '../../core/amounts'
import { trackEvent } from '../../core/analytics'
import { BaseViewModel } from '../../core/BaseViewModel'
import { FilledForm } from '../../core/FilledForm'
import { Observable } from '../../core/Observable'
import { appRouter } from '../../core/router'
import { apiGet, apiPost, apiPut, type RequestOptions } from '../../net/apiRequest'
import { closeGonePage } from '../../ui/closeGonePage'
import { whileLoading } from '../../ui/loading'
import { closeNumberKeyboard, showNumberKeyboardDialog } from '../../ui/sheets/NumberKeyboardDialog'
import { showToast } from '../../ui/toast'
import { BillChangeEvent } from '../bill/events'
import { showAssetTypeDialog } from './AssetTypeDialog'
import { loadLatestAsset } from './latestAsset'

const longestName = 24

/** A new account, or one that there is: its name stays unless another is typed. */
export class AssetEditVM extends BaseViewModel {
  readonly account: Observable<AssetAccountModel>
  readonly nameText = new Observable('')
  /** In yuan, as typed. */
  readonly balanceText = new Observable('')
  readonly typeList = new Observable<AssetTypeListModel | null>(null)
  private readonly form: FilledForm
  /** Names the new account until the server has it: a call that is repeated makes no second one. */
  private readonly draftId = generateCompactUuid()

  constructor(
    item: AssetAccountModel,
    private readonly from: string,
  ) {
    super()
    this.account = new Observable(item)
    this.form = new FilledForm([this.account, this.nameText, this.balanceText])
  }

  override initViewModel(): void {
    this.watchObservables([this.account, this.nameText, this.balanceText, this.typeList])
    trackEvent('asset_add_shwo', { from: this.from })
    void this.loadAssetTypes()
  }

  override get isHalfFilled(): boolean {
    return this.form.isChanged
  }

  get isNew(): boolean {
    return !this.account.value.id
  }

  get canSaveAccount(): boolean {
    const { name, type_name } = this.account.value
    return Boolean(name && type_name && this.balanceText.value)
  }

  /** What a keyboard is still putting together stays as it is until it is done. */
  typeName(text: string, isComposing = false): void {
    const name = isComposing ? text : [...text.replace(/\s/g, '')].slice(0, longestName).join('')
    this.nameText.value = name
    this.change({ name: name.trim() })
  }

  typeBalance(): void {
    void showNumberKeyboardDialog({
      initialText: this.balanceText.value,
      allowNegative: true,
      calculatorOption: true,
      onChange: (text) => {
        this.balanceText.value = text
      },
      onConfirm: closeNumberKeyboard,
    })
  }

  async pickType(): Promise<void> {
    if (!this.typeList.hasValue) await whileLoading(() => this.loadAssetTypes({ isAsked: true }))
    const types = this.typeList.valueOrNull
    // The person was told why there are none.
    if (!types) return
    const type = await showAssetTypeDialog(types.type_list)
    if (type) this.change({ icon: type.icon, type_name: type.name })
  }

  async saveAssetAccount(): Promise<void> {
    if (!this.canSaveAccount) return showToast('请完善账户信息')
    const { id } = this.account.value
    const balance = centsOfYuan(Number(this.balanceText.value) || 0)
    const body = AssetAccountModel.toJson({ ...this.account.value, balance })
    const reply = await whileLoading(() =>
      id
        ? apiPut(formatPlaceholders('/api/asset/%1', [id]), body)
        : apiPost('/api/asset', body, null, { requestId: this.draftId }),
    )
    if (reply.code === 404) closeGonePage(this)
    if (!reply.isSuccess) return
    appRouter().popPageOf(this, true)
    showToast('保存成功')
    void loadLatestAsset()
    // Bills show its new name.
    appEventBus().fireEvent(new BillChangeEvent())
  }

  private async loadAssetTypes(options?: RequestOptions): Promise<void> {
    const types = (await apiGet('/api/asset/type', AssetTypeListModel, undefined, options)).dataOnSuccess
    if (types) this.typeList.value = types
  }

  private change(values: Partial<AssetAccountModel>): void {
    this.account.value = { ...this.account.value, ...values }
  }
}
