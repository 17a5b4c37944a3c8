import habit from '../../../ui/pictures/feature-habit.svg'
import report from '../../../ui/pictures/feature-report.svg'
import together from '../../../ui/pictures/feature-together.svg'
import type { FeatureSwiperItem } from './FeatureCarousel'

export const preGuidancePages: readonly FeatureSwiperItem[] = [
  { picture: report, title: '报表复盘', subtitle: '你买游戏TA买包？双人消费PK图来了' },
  { picture: habit, title: '培养习惯', subtitle: 'AI小管家在线督查，养成习惯超easy' },
  { picture: together, title: '双人记账', subtitle: '双人记账，共同经营爱的账单' },
]
