import type { ChannelMethods } from '../bridge'
import { PanelSetting } from '../PanelSetting'
import type { ShareMessage } from '../ShareManager'
import { openHostPage } from './hostPage'
import { PhonePage } from './PhonePage'
import styles from './PhonePage.module.css'

export const chatApps = {
  wechat: { name: '微信', isInstalled: new PanelSetting('hasWechat', true) },
  tencent: { name: 'QQ', isInstalled: new PanelSetting('hasTencent', true) },
}
/** How the phone answers after a share; anything that is no result is one that can't be read. */
export const shareAnswer = new PanelSetting<string>('shareAnswer', '{"code":0,"msg":null}')

function shareTo(app: keyof typeof chatApps, place: string) {
  return async ({ title, description, text, webUrl, imageData, thumbData }: ShareMessage) => {
    const bytes = imageData ?? thumbData
    const picture = bytes && URL.createObjectURL(new Blob([new Uint8Array(bytes)]))
    await openHostPage(
      <PhonePage label={chatApps[app].name} title={`${chatApps[app].name} · ${place}`}>
        <div className={styles.card}>
          {title && <strong>{title}</strong>}
          {description && <span>{description}</span>}
          {text && <span>{text}</span>}
          {picture && <img src={picture} alt="分享的图片" />}
          {webUrl && (
            <a href={webUrl} target="_blank" rel="noreferrer">
              {webUrl}
            </a>
          )}
        </div>
        <p>这里模拟分享。返回后，啾朵口袋会得到分享结果。</p>
      </PhonePage>,
    )
    if (picture) URL.revokeObjectURL(picture)
    return shareAnswer.value
  }
}

export const shareChannel: ChannelMethods = {
  'wechat:isInstalled': () => chatApps.wechat.isInstalled.value,
  'wechat:chat_share': shareTo('wechat', '聊天'),
  'wechat:circle_share': shareTo('wechat', '朋友圈'),
  'tencent:isInstalled': () => chatApps.tencent.isInstalled.value,
  'tencent:chat_share': shareTo('tencent', '聊天'),
  'tencent:circle_share': shareTo('tencent', '空间'),
}
