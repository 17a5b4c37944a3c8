import actionButton from '../videos/ios-action-button.mp4'
import assistiveTouch from '../videos/ios-assistive-touch.mp4'
import backTap from '../videos/ios-back-tap.mp4'
import siri from '../videos/ios-siri.mp4'

export interface IosTriggerMethod {
  title: string
  lines: [string, string]
  video: string
  /** It has to be chosen in the settings of the phone. */
  hasSetting: boolean
}

/** How an iPhone is told to note the payment that it shows. */
export const iosTriggerMethods: readonly IosTriggerMethod[] = [
  {
    title: '方法1：通过轻触手机背部两下触发',
    lines: [
      '1、前往“手机设置-辅助功能-触控-轻点背面-轻点两下”，再选择“啾朵口袋-自动记账”。',
      '2、完成设置，付款成功时轻点两下手机背面即可自动记账。',
    ],
    video: backTap,
    hasSetting: true,
  },
  {
    title: '方式2：通过辅助触控(小白点)触发',
    lines: [
      '1、前往“手机设置-辅助功能-触控-开启辅助触控-轻点两下”，再选择“啾朵口袋-自动记账”。',
      '2、完成设置，付款成功时点击两下触控小白点即可自动记账。',
    ],
    video: assistiveTouch,
    hasSetting: true,
  },
  {
    title: '方法3：通过手机侧边快捷按钮触发',
    lines: [
      '1、前往“手机设置-操作按钮”，再将按钮功能切换成“快捷指令”，并选择“啾朵口袋-自动记账”。',
      '2、完成设置，付款成功时按下手机侧边快捷按钮即可自动记账。\n注：部分iPhone手机暂无快捷按钮。',
    ],
    video: actionButton,
    hasSetting: true,
  },
  {
    title: '方法4：通过Siri触发',
    lines: ['1、付款成功时，触发Siri。', '2、对Siri说“啾朵口袋自动记账”，即可自动记账。'],
    video: siri,
    hasSetting: false,
  },
]
