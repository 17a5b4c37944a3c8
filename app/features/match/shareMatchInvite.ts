import { getLogger } from '../../core/log'
import { manifestValue } from '../../core/manifest'
import { shareManager } from '../../host/ShareManager'
import thumb from '../../ui/pictures/invite-thumb.png'

export type InviteChannel = 'wechat_chat' | 'tencent_chat'

/** Sends somebody a link to the match code. `saving` is the word that each place uses for putting money aside. */
export async function shareMatchInvite(
  channel: InviteChannel,
  code: string,
  saving: '攒钱' | '存钱',
): Promise<void> {
  const link = `${manifestValue('web/url')}/index.html?mxredirect=/share?code=${code}`
  const description = `填写匹配码，和我一起使用啾朵口袋记账、${saving}。点击查看我的匹配码 >>`
  try {
    const picture = new Uint8Array(await (await fetch(thumb)).arrayBuffer())
    await shareManager().shareWebLinkTo(channel, link, description, picture)
  } catch (error) {
    getLogger('MxShare').warning(`the invite was not shared: ${error}`)
  }
}
