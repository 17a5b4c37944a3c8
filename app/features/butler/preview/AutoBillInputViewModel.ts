import { FlowChatThreadModel } from '../../../../shared/records/promotion'
import { BaseViewModel } from '../../../core/BaseViewModel'
import { Observable } from '../../../core/Observable'
import { apiGet } from '../../../net/apiRequest'
import { promotionAdmin } from '../../../net/interceptors'
import { whileLoading } from '../../../ui/loading'
import { showToast } from '../../../ui/toast'

const longestId = 8
const refused = 403

/** Where an operator chooses the script that the app plays. */
export class AutoBillInputViewModel extends BaseViewModel {
  readonly id = new Observable('')
  readonly thread = new Observable<FlowChatThreadModel | null>(null)
  /** "name:password". */
  readonly credential = new Observable('')
  /** The server has taken one since the app was loaded. */
  readonly isKnown = new Observable(promotionAdmin().credential !== '')

  override initViewModel(): void {
    this.watchObservables([this.id, this.thread, this.credential, this.isKnown])
  }

  typeId(text: string): void {
    this.id.value = text.replaceAll(/\s/g, '').slice(0, longestId)
  }

  async loadPromotionThread(): Promise<void> {
    if (!this.id.value) return showToast('请输入有效id')
    if (!this.isKnown.value) {
      if (!this.credential.value) return showToast('请输入运营凭证')
      const bytes = new TextEncoder().encode(this.credential.value.trim())
      promotionAdmin().credential = btoa(String.fromCharCode(...bytes))
    }
    const path = `/admin/promotion/${encodeURIComponent(this.id.value)}`
    const { code, dataOnSuccess: thread } = await whileLoading(() =>
      apiGet(path, FlowChatThreadModel, {}, { isAsked: true }),
    )
    if (code === refused) promotionAdmin().credential = ''
    this.isKnown.value = promotionAdmin().credential !== ''
    if (thread?.msg) this.thread.value = thread
    else if (thread) showToast('暂无数据')
  }
}
