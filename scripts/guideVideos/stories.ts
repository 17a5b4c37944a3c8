/** What a phone shows for a moment. A finger taps the row `tap`, which leads on. */
export type Scene =
  | { title: string; rows: string[]; tap: number; control?: 'switch' | 'choice' }
  | { paid: string; then?: 'backTap' | 'dot' | 'sideButton' | 'voice'; caption?: string }
  | { bills: true }
  | { editor: true; caption?: string }

interface Story {
  width: number
  height: number
  scenes: Scene[]
}

/** It fills the width of a phone, which has two points and more for each of ours. */
const inDialog = { width: 720, height: 1440 }
const inCard = { width: 622, height: 582 }

const settings = (rows: string[], tap: number): Scene => ({ title: '设置', rows, tap })
const app = (tap: number): Scene => ({ title: '应用信息', rows: ['通知管理', '权限管理', '省电策略'], tap })
const turnedOn = (title: string): Scene => ({ title, rows: ['啾朵口袋'], tap: 0, control: 'switch' })
const paid = (then: 'backTap' | 'dot' | 'sideButton' | 'voice'): Scene => ({ paid: '28.50', then })
const editor: Scene = { editor: true }
const touch: Scene = { title: '辅助功能', rows: ['显示与文字大小', '动态效果', '触控'], tap: 2 }
const shortcut = (title: string): Scene => ({
  title,
  rows: ['无', '静音', '自动记账'],
  tap: 2,
  control: 'choice',
})
const billList = (title: string, ...ways: string[]): Scene[] => [
  ...ways.map((way, index) => ({
    title: ways[index - 1] ?? title,
    rows: index % 2 ? ['更多', way] : [way, '设置'],
    tap: index % 2,
  })),
  { bills: true },
  { title: '懒人记账', rows: ['上传截图', '开始识别'], tap: 1 },
]

/** The short films that explain how the phone is prepared, by their file. */
export const stories: Record<string, Story> = {
  'android-guide': {
    width: 686,
    height: 386,
    scenes: [
      { paid: '28.50', caption: '付款成功' },
      { editor: true, caption: '账单自动填好' },
    ],
  },
  'android-accessibility': {
    ...inDialog,
    scenes: [
      settings(['应用管理', '电池', '无障碍'], 2),
      { title: '无障碍', rows: ['视觉', '听觉', '已下载的应用'], tap: 2 },
      turnedOn('已下载的应用'),
    ],
  },
  'android-background-start': { ...inDialog, scenes: [app(1), turnedOn('后台启动')] },
  'android-save-power': {
    ...inDialog,
    scenes: [
      app(2),
      { title: '省电策略', rows: ['智能限制', '后台限制', '无限制'], tap: 2, control: 'choice' },
    ],
  },
  'android-auto-start': {
    ...inDialog,
    scenes: [settings(['应用管理', '自启动管理', '电池'], 1), turnedOn('自启动管理')],
  },
  'android-background-pop-up': { ...inDialog, scenes: [app(1), turnedOn('后台弹窗')] },
  'ios-back-tap': {
    ...inCard,
    scenes: [
      settings(['通用', '辅助功能'], 1),
      touch,
      { title: '触控', rows: ['辅助触控', '轻点背面'], tap: 1 },
      shortcut('轻点两下'),
      paid('backTap'),
      editor,
    ],
  },
  'ios-assistive-touch': {
    ...inCard,
    scenes: [
      settings(['通用', '辅助功能'], 1),
      touch,
      { title: '触控', rows: ['辅助触控', '轻点背面'], tap: 0 },
      shortcut('轻点两下'),
      paid('dot'),
      editor,
    ],
  },
  'ios-action-button': {
    ...inCard,
    scenes: [settings(['通用', '操作按钮'], 1), shortcut('快捷指令'), paid('sideButton'), editor],
  },
  'ios-siri': { ...inCard, scenes: [paid('voice'), editor] },
  'screenshots-wechat': { ...inDialog, scenes: billList('微信', '服务', '钱包', '账单') },
  'screenshots-alipay': { ...inDialog, scenes: billList('支付宝', '我的', '账单') },
  'screenshots-bank': { ...inDialog, scenes: billList('银行', '我的', '收支明细') },
}
