import { TMMessageBodyType } from '../../../shared/records/message'
import type { LiveMessage } from '../../core/LiveMessages'

/** Something about this bill is new: its values, its comments, its reactions, or that it is gone. */
export const billChanged = (flow_id: number): LiveMessage => ({
  type: TMMessageBodyType.billState,
  data: { flow_id },
})

/** The book has one bill more: the home page leads to it, also from a month that somebody has picked. */
export const billBooked = (flow_id: number): LiveMessage => ({
  ...billChanged(flow_id),
  more: { isNew: true },
})
