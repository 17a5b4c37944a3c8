import { TMMessageBodyType } from '../../../shared/records/message'
import type { LiveMessage } from '../../core/LiveMessages'

/** Something about this bill is new: its values, its comments, its reactions, or that it is gone. */
export const billChanged = (flow_id: number): LiveMessage => ({
  type: TMMessageBodyType.billState,
  data: { flow_id },
})
