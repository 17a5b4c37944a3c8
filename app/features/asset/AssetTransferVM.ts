import { formatDate, isToday, parseDate } from '../../../shared/dates'
import { AssetAccountModel } from '../../../shared/records/asset'
import { generateCompactUuid } from '../../../shared/records/message'
import { centsOfYuan } from '../../core/amounts'
import { trackEvent } from '../../core/analytics'
import { BaseViewModel } from '../../core/BaseViewModel'
import { FilledForm } from '../../core/FilledForm'
import { getLogger } from '../../core/log'
import { Observable } from '../../core/Observable'
import { appRouter } from '../../core/router'
import { followToday } from '../../host/today'
import { apiPost } from '../../net/apiRequest'
import { whileLoading } from '../../ui/loading'
import { showMonthPicker } from '../../ui/pickers/DateWheelPicker'
import { showRemarkDialog } from '../../ui/sheets/NoteBubble'
import { closeNumberKeyboard, showNumberKeyboardDialog } from '../../ui/sheets/NumberKeyboardDialog'
import { showToast } from '../../ui/toast'
import { fireDataRefreshEvents } from '../book/events'
import { showAccountPickerDialog } from './AccountPickerDialog'
import { loadLatestAsset } from './latestAsset'

const dayPattern = 'yyyy.M.d'

/** Money goes from one account to another. */
export class AssetTransferVM extends BaseViewModel {
  readonly fromAccount: Observable<AssetAccountModel>
  /** None yet. The page tells its rows apart by their ids, also when the other is empty too. */
  readonly toAccount = new Observable<AssetAccountModel>({ ...AssetAccountModel.fromJson({}), id: 0 })
  /** In yuan, as typed; below zero the money goes the other way. */
  readonly amountText = new Observable('')
  readonly dateText = new Observable(formatDate(new Date(), dayPattern))
  readonly feeText = new Observable('')
  readonly remarkText = new Observable('')
  private readonly form: FilledForm
  /** Names the transfer until it is booked: a lost answer doesn't book it twice. */
  private readonly draftId = generateCompactUuid()

  constructor(defaultAccount: AssetAccountModel) {
    super()
    this.fromAccount = new Observable(defaultAccount)
    this.form = new FilledForm(this.fields)
  }

  override initViewModel(): void {
    this.watchObservables(this.fields)
    this.keep(followToday(() => this.turnDay()))
    trackEvent('asset_accpunt_transfer_show')
  }

  override get isHalfFilled(): boolean {
    return this.form.isChanged
  }

  /** Nobody has begun it yet. */
  private turnDay(): void {
    if (this.form.isChanged) return
    this.dateText.value = formatDate(new Date(), dayPattern)
    this.form.begin()
  }

  private get fields() {
    const { fromAccount, toAccount, amountText, dateText, feeText, remarkText } = this
    return [fromAccount, toAccount, amountText, dateText, feeText, remarkText]
  }

  get isToday(): boolean {
    return isToday(this.date)
  }

  swapTransferAccounts(first: number, second: number): void {
    const [from, to] = [this.fromAccount.value, this.toAccount.value]
    this.fromAccount.value = to
    this.toAccount.value = from
    getLogger('AppLog').fine(`Swapped ${first} with ${second}`)
  }

  pickTransferAccount(isPayer: boolean): void {
    void showAccountPickerDialog({
      currentAccountId: (isPayer ? this.fromAccount : this.toAccount).value.id,
      title: '选择资产账户',
      toggleMode: false,
      onPick: (account) => account && this.applyTransferAccountPick(account, isPayer),
    })
  }

  applyTransferAccountPick(account: AssetAccountModel, isPayer: boolean): void {
    const { fromAccount, toAccount } = this
    const side = isPayer ? fromAccount : toAccount
    const isTaken = [fromAccount, toAccount].some(({ value }) => value.id === account.id)
    if (isTaken) showToast('不能选择相同的账户哦~')
    else side.value = account
  }

  async pickTransferDate(): Promise<void> {
    await showMonthPicker({
      initialText: this.dateText.value,
      pattern: dayPattern,
      withDay: true,
      onPicked: (date) => {
        this.dateText.value = formatDate(date, dayPattern)
      },
    })
  }

  editTransferAmount(): void {
    this.typeInto(this.amountText, true)
  }

  editTransferFee(field: Element | null): void {
    this.typeInto(this.feeText, false, field)
  }

  editTransferRemark(): void {
    showRemarkDialog({
      initialText: this.remarkText.value,
      onConfirm: (remark) => {
        this.remarkText.value = remark.trim()
      },
    })
  }

  async submitAssetTransfer(): Promise<void> {
    const [from_id, to_id] = [this.fromAccount.value.id, this.toAccount.value.id]
    const amount = centsOf(this.amountText.value)
    const problem =
      (!to_id && '请选择转入账户') ||
      (!from_id && '请选择转出账户') ||
      (from_id === to_id && '转入账户不能与转出账户相同') ||
      (!this.amountText.value && '请输入转账金额') ||
      (amount === 0 && '转账金额不能为0')
    if (problem) return showToast(problem)
    const [remark, transfer_fee] = [this.remarkText.value, centsOf(this.feeText.value)]
    const body = {
      amount,
      from_id,
      to_id,
      date: formatDate(this.date),
      ...(remark && { remark }),
      ...(transfer_fee && { transfer_fee }),
    }
    const reply = await whileLoading(() =>
      apiPost('/api/asset/transfer', body, null, { requestId: this.draftId }),
    )
    if (!reply.isSuccess) return
    showToast('转账成功')
    void loadLatestAsset()
    fireDataRefreshEvents()
    appRouter().popPageOf(this, true)
  }

  private get date(): Date {
    return parseDate(this.dateText.value, dayPattern) ?? new Date()
  }

  private typeInto(target: Observable<string>, isAmount: boolean, field: Element | null = null): void {
    void showNumberKeyboardDialog({
      field,
      initialText: isAmount ? target.value : '',
      allowNegative: isAmount,
      calculatorOption: isAmount,
      onChange: (text) => {
        target.value = text
      },
      onConfirm: closeNumberKeyboard,
    })
  }
}

const centsOf = (text: string) => centsOfYuan(Number(text) || 0)
