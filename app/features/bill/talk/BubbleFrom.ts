import { enumeration, type MemberOf } from '../../../../shared/enumeration'

/** Where a bill's reactions are shown, and what the server is told of it. */
export const BubbleFrom = enumeration('BubbleFrom', {
  home: { value: 'flow_list' },
  detail: { value: 'flow_detail' },
  homeRemindCard: { value: 'flow_card' },
})
export type BubbleFrom = MemberOf<typeof BubbleFrom>
