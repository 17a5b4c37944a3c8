import alipay from '../../../ui/icons/alipay.svg'
import wechat from '../../../ui/icons/chat-wechat.svg'
import miaomiao from '../../../ui/icons/import-miaomiao.svg'
import shark from '../../../ui/icons/import-shark.svg'
import suishouji from '../../../ui/icons/import-suishouji.svg'
import mascot from '../../../ui/pictures/mascot-head.svg'

/** An app whose bill files can be read. */
export interface ImportSource {
  name: string
  /** As the server calls it. */
  value: string
  icon: string
}

export const importSources: readonly ImportSource[] = [
  { name: '微信', value: 'wechat', icon: wechat },
  { name: '支付宝', value: 'alipay', icon: alipay },
  { name: '鲨鱼记账', value: 'shark', icon: shark },
  { name: '喵喵记账', value: 'miaomiao', icon: miaomiao },
  { name: '随手记', value: 'suishouji', icon: suishouji },
  { name: '啾朵口袋', value: 'tumo', icon: mascot },
]
