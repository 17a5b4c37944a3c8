import chat from '../../../ui/pictures/feature-chat.svg'
import screenshots from '../../../ui/pictures/feature-screenshots.svg'
import together from '../../../ui/pictures/feature-together.svg'
import vault from '../../../ui/pictures/feature-vault.svg'
import type { FeatureSwiperItem } from '../carousel/FeatureCarousel'

export const featurePages: readonly FeatureSwiperItem[] = [
  { picture: chat, title: 'AI聊天记账', subtitle: '毒舌小管家在线督查' },
  { picture: screenshots, title: '懒人记账', subtitle: '多笔账单截图一键上传' },
  { picture: vault, title: '攒钱小金库', subtitle: '联合支付宝真实无痛攒钱' },
  { picture: together, title: '双人记账', subtitle: '共同管理的收支账单' },
]
