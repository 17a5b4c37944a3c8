import { enumeration, type MemberOf } from '../../../shared/enumeration'

export const BottomNavigatorType = enumeration('BottomNavigatorType', {
  home: { value: 0, label: '首页' },
  wish: { value: 1, label: '攒钱' },
  /** The add button in the middle; it has no page. */
  bill: { value: 2, label: '' },
  chart: { value: 3, label: '报表' },
  mine: { value: 4, label: '我的' },
})
export type BottomNavigatorType = MemberOf<typeof BottomNavigatorType>
