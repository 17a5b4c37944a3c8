import type { JsonObject } from '../../../shared/json'
import { PlanCoverModel } from '../../../shared/records/plan'
import type { ObservableList } from '../../core/ObservableList'
import { apiGet } from '../../net/apiRequest'

/** The pictures that plans, wishes and vaults can have. They are asked for until they have come. */
export async function loadPlanCovers(covers: ObservableList<PlanCoverModel>): Promise<void> {
  if (covers.length > 0) return
  const reply = await apiGet<JsonObject[]>('/api/plan/covers')
  if (reply.dataOnSuccess) covers.replaceObservableList(reply.dataOnSuccess.map(PlanCoverModel.fromJson))
}
