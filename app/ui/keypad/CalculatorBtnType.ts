import { enumeration, type MemberOf } from '../../../shared/enumeration'

export const CalculatorBtnType = enumeration('CalculatorBtnType', {
  n_1: { text: '1' },
  n_2: { text: '2' },
  n_3: { text: '3' },
  n_4: { text: '4' },
  n_5: { text: '5' },
  n_6: { text: '6' },
  n_7: { text: '7' },
  n_8: { text: '8' },
  n_9: { text: '9' },
  n_0: { text: '0' },
  del: { text: '' },
  plus: { text: '+' },
  minus: { text: '-' },
  again: { text: '再记' },
  clear: { text: '清空' },
  save: { text: '保存' },
  confirm: { text: '确认' },
  dot: { text: '.' },
  cancel: { text: '取消', position: 19 },
})
export type CalculatorBtnType = MemberOf<typeof CalculatorBtnType>
