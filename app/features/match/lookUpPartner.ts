import type { JsonObject } from '../../../shared/json'
import { formatPlaceholders } from '../../../shared/placeholders'
import { apiGet } from '../../net/apiRequest'
import { whileLoading } from '../../ui/loading'
import { showToast } from '../../ui/toast'

/** Whose match code that is. Nobody after a refusal, which the person is told. */
export async function lookUpPartner(code: string): Promise<JsonObject | null> {
  if (!code) {
    showToast('请输入匹配码')
    return null
  }
  const path = formatPlaceholders('/api/user/profile/%1', [code])
  const reply = await whileLoading(() => apiGet(path, null, undefined, { isAsked: true }))
  return reply.isKept ? null : reply.dataOnSuccess
}
