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

/** From page to page, by their titles. The last one has a switch for the app unless it ends otherwise. */
function wayTo(titles: string, end?: Scene): Scene[] {
  const pages = titles.split(' ')
  const last = pages.at(-1) ?? ''
  const lists = pages.slice(1).map((next, index) => ({
    title: pages[index] ?? '',
    rows: index % 2 ? [next, '其他'] : ['通用', next, '其他'],
    tap: 1 - (index % 2),
  }))
  return [...lists, end ?? turnedOn(last)]
}
const byHand = (tap: number): Scene => ({
  title: '手动管理',
  rows: ['允许自启动', '允许关联启动', '允许后台活动'],
  tap,
  control: 'switch',
})
const withoutLimit: Scene = {
  title: '省电策略',
  rows: ['智能限制', '后台限制', '无限制'],
  tap: 2,
  control: 'choice',
}

/** Each family of makers has its own way to what an `AndroidAutoSave` asks for. */
const onAndroid: Record<string, Scene[]> = {
  'other-accessbility': wayTo('设置 无障碍 已下载的应用'),
  'huawei-accessbility': wayTo('设置 辅助功能 无障碍 已安装的服务'),
  'huawei-backgroundPop': wayTo('应用信息 权限管理 后台弹窗'),
  'huawei-savePower': wayTo('设置 应用和服务 应用启动管理 啾朵口袋', byHand(2)),
  'huawei-autoStart': wayTo('设置 应用和服务 应用启动管理 啾朵口袋', byHand(0)),
  'xiaomi-accessbility': wayTo('设置 更多设置 无障碍 已下载的应用'),
  'xiaomi-launchBackground': wayTo('权限管理 后台启动'),
  'xiaomi-savePower': wayTo('应用信息 省电策略', withoutLimit),
  'xiaomi-autoStart': wayTo('应用管理 自启动管理'),
  'vivo-accessbility': wayTo('设置 快捷与辅助 无障碍 已安装的服务'),
  'vivo-launchBackground': wayTo('应用信息 权限 后台启动'),
  'vivo-savePower': wayTo('设置 电池 后台耗电管理'),
  'vivo-autoStart': wayTo('应用信息 权限 自启动'),
  'oppo-accessbility': wayTo('设置 其他设置 无障碍 已下载的应用'),
  'oppo-autoStart': wayTo('设置 应用管理 自启动管理'),
}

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
  ...Object.fromEntries(
    Object.entries(onAndroid).map(([name, scenes]) => [`android-${name}`, { ...inDialog, scenes }]),
  ),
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
