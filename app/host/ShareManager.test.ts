import { expect, test, vi } from 'vitest'
import { registerService } from '../core/serviceRegistry'
import { host } from './bridge'
import { MXShareType, ShareHostAdapter, shareManager } from './ShareManager'

const picture = Uint8Array.of(1)

test('a message goes out only to an installed app that takes its kind', async () => {
  const share = vi.fn((_sent: object) => '{"code":0,"msg":null}')
  let isInstalled = true
  host.provide('mx_share', {
    'wechat:init': () => {},
    'tencent:init': () => {},
    'wechat:isInstalled': () => isInstalled,
    'wechat:chat_share': share,
  })
  registerService(ShareHostAdapter, () => new ShareHostAdapter())
  const manager = shareManager()
  expect(String(await manager.shareImageTo('wechat_chat', picture))).toBe('code:notSupoort--msg:null')
  manager.firstStartHook()

  expect((await manager.shareWebLinkTo('wechat_chat', 'https://a', 'come', picture)).isSuccess).toBe(true)
  expect(share).toHaveBeenCalledExactlyOnceWith({
    type: 2,
    text: '',
    title: '滴滴！快来和我匹配！',
    description: 'come',
    thumbData: picture,
    webUrl: 'https://a',
  })
  share.mockReturnValue('{"code":9}')
  expect(String(await manager.shareImageTo('wechat_chat', picture))).toBe('code:unKnow--msg:null')
  share.mockReturnValue('"sent"')
  await expect(manager.shareImageTo('wechat_chat', picture)).rejects.toThrow('no share result')

  share.mockClear()
  isInstalled = false
  const refusals = [
    await manager.shareMessage('wechat_chat', { type: MXShareType.text, text: 'hi' }),
    await manager.shareImageTo('pigeon', picture),
    await manager.shareImageTo('wechat_chat', picture),
  ]
  expect(refusals.map(({ code }) => code.name)).toEqual(['notSupoort', 'notSupoort', 'notInstall'])
  expect(await manager.isChannelInstalled('pigeon')).toBe(false)
  expect(share).not.toHaveBeenCalled()
})
