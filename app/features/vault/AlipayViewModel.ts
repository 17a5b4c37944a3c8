import { type JsonObject, readJsonInt, readJsonString } from '../../../shared/json'
import { BaseViewModel } from '../../core/BaseViewModel'
import type { ApiResponse } from '../../net/ApiResponse'
import { whileLoading } from '../../ui/loading'
import { showToast } from '../../ui/toast'
import { openJumpLink } from './openJumpLink'
import { VaultStatusPoller } from './VaultStatusPoller'

interface Errand {
  /** Says that it didn't work, where nobody else has said why. */
  failure: string
  statusPath: string
  /** Whose status is asked for; that of the reply unless told. */
  id?: number
  onSuccess(id: number): void
}

/** Of a page that has something confirmed in Alipay and waits for the outcome, one at a time. */
export class AlipayViewModel extends BaseViewModel {
  private statusPoller: VaultStatusPoller | null = null

  override disposeViewModel(): void {
    this.statusPoller?.stopVaultStatusPolling()
    super.disposeViewModel()
  }

  /** True once Alipay has it: nothing of the page would be lost any more. */
  protected async confirmInAlipay(
    ask: () => Promise<ApiResponse<JsonObject>>,
    { failure, statusPath, id: given, onSuccess }: Errand,
  ): Promise<boolean> {
    const { statusPoller: earlier } = this
    const mayAsk = !earlier || (await whileLoading(() => earlier.mayAskAnew()))
    if (!mayAsk || this.disposed) return false
    const asked = await this.openAlipay(ask, failure, given === undefined)
    if (!asked || this.disposed) return false
    const id = given ?? readJsonInt(asked, 'id')
    this.statusPoller?.stopVaultStatusPolling()
    this.statusPoller = new VaultStatusPoller(statusPath, id, {
      onSuccess: () => onSuccess(id),
      onFailure: (message) => showToast(message || failure),
    })
    this.statusPoller.startVaultStatusPolling()
    return true
  }

  /** What the server has answered, once Alipay is open. Until then nobody can ask a second time. */
  protected openAlipay(
    ask: () => Promise<ApiResponse<JsonObject>>,
    failure: string,
    needsId = false,
  ): Promise<JsonObject | null> {
    return whileLoading(async () => {
      const reply = await ask()
      // A refusal has been told already.
      if (!reply.isSuccess || this.disposed) return null
      const asked = reply.data ?? {}
      const isWhole = !needsId || readJsonInt(asked, 'id') !== 0
      if (isWhole && (await openJumpLink(readJsonString(asked, 'jump_link')))) return asked
      showToast(failure)
      return null
    })
  }
}
