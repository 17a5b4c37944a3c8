import { type ComponentType, lazy } from 'react'

interface SampleGroup {
  title: string
  about: string
  view: ComponentType
}

/** A group's code comes when it is opened. */
const later = (load: () => Promise<ComponentType>) => lazy(async () => ({ default: await load() }))

/** Each group is a file of its own; its key stands in the address: "/debug/ui?group=wheels". */
export const sampleGroups: Record<string, SampleGroup> = {
  dialogs: {
    title: '弹窗与提示',
    about: '确认弹窗、排队、加载中、轻提示',
    view: later(async () => (await import('./DialogSamples')).DialogSamples),
  },
  sheets: {
    title: '底部面板',
    about: '操作菜单、文字输入、数字键盘',
    view: later(async () => (await import('./SheetSamples')).SheetSamples),
  },
  bills: {
    title: '账单',
    about: '可选择、可编辑的账单行，大字账单',
    view: later(async () => (await import('./BillSamples')).BillSamples),
  },
  guides: {
    title: '新手引导',
    about: '首页卡片、小助手、第一笔账单',
    view: later(async () => (await import('./GuideSamples')).GuideSamples),
  },
  days: {
    title: '按天的账单',
    about: '每天一张卡片的账单列表，周、月、年历',
    view: later(async () => (await import('./DaySamples')).DaySamples),
  },
  photos: {
    title: '照片',
    about: '选择、保存、裁剪、预览',
    view: later(async () => (await import('./PhotoSamples')).PhotoSamples),
  },
  outside: {
    title: '离开应用',
    about: '分享、应用商店、升级、系统权限页',
    view: later(async () => (await import('./OutsideSamples')).OutsideSamples),
  },
  frames: {
    title: '页面框架',
    about: '标题栏、加载状态、可刷新的列表',
    view: later(async () => (await import('./FrameSamples')).FrameSamples),
  },
  marks: {
    title: '行与小零件',
    about: '设置行、开关、标签页、排序、进度',
    view: later(async () => (await import('./MarkSamples')).MarkSamples),
  },
  drawings: {
    title: '图表与图形',
    about: '环形图、仪表、圆点、声波、三角',
    view: later(async () => (await import('./DrawingSamples')).DrawingSamples),
  },
  motion: {
    title: '动画',
    about: '奖励动画、出现、飞走、摇晃、GIF',
    view: later(async () => (await import('./MotionSamples')).MotionSamples),
  },
  butler: {
    title: '小管家',
    about: '蛋和熊的每个动作',
    view: later(async () => (await import('./ButlerSamples')).ButlerSamples),
  },
  rewards: {
    title: '奖励',
    about: '激励视频、奖励弹窗、奖励任务',
    view: later(async () => (await import('./RewardSamples')).RewardSamples),
  },
  videos: {
    title: '视频',
    about: '页内视频、弹窗视频、循环视频',
    view: later(async () => (await import('./VideoSamples')).VideoSamples),
  },
  texts: {
    title: '多语言文案',
    about: '聊天、帮助与反馈',
    view: later(async () => (await import('./TextSamples')).TextSamples),
  },
  wheels: {
    title: '日期滚轮',
    about: '生日、月份、账单时间',
    view: later(async () => (await import('./WheelSamples')).WheelSamples),
  },
  web: {
    title: '网页',
    about: '应用内网页、词云',
    view: later(async () => (await import('./WebSamples')).WebSamples),
  },
}
