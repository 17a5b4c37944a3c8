import { useState } from 'react'
import { LinkType } from '../../../shared/records/upgrade'
import { openHuaweiAppDetails, openXiaomiAutoStart, openXiaomiPermissionEditor } from '../../host/makerPages'
import { runUpgradeAction } from '../../host/runUpgradeAction'
import { shareManager } from '../../host/ShareManager'
import { canOpenUrl, type LaunchMode, launchExternalUrl, launchModes } from '../../host/urlLauncher'
import mascot from '../../ui/pictures/mascot-building.svg'
import { AnswerSample } from './Sample'
import { ChoiceSetting, TextSetting } from './settings'

const channels = ['wechat_chat', 'wechat_circle', 'tencent_chat', 'tencent_circle'] as const
const links = ['h5', 'download', 'appStore'] as const

async function picture(): Promise<Uint8Array> {
  const image = new Image(432, 360)
  image.src = mascot
  await image.decode()
  const canvas = new OffscreenCanvas(image.width, image.height)
  canvas.getContext('2d')?.drawImage(image, 0, 0, image.width, image.height)
  return new Uint8Array(await (await canvas.convertToBlob()).arrayBuffer())
}

export function OutsideSamples() {
  const [channel, setChannel] = useState<(typeof channels)[number]>('wechat_chat')
  const [address, setAddress] = useState('https://example.com/')
  const [mode, setMode] = useState<LaunchMode>('app')
  const [link, setLink] = useState<(typeof links)[number]>('h5')
  const upgrade = { downloadUrl: address, version: '2.0.0', close: () => {} }
  return (
    <>
      <AnswerSample
        name="shareImageTo"
        run={async () => String(await shareManager().shareImageTo(channel, await picture()))}
      >
        <ChoiceSetting label="渠道" value={channel} onChange={setChannel} options={channels} />
      </AnswerSample>
      <AnswerSample
        name="shareWebLinkTo"
        about="使用上面的渠道和下面的链接"
        run={async () =>
          String(await shareManager().shareWebLinkTo(channel, address, '来和我一起记账', await picture()))
        }
      />
      <AnswerSample name="launchExternalUrl" run={() => launchExternalUrl(address, mode)}>
        <TextSetting label="链接" value={address} onChange={setAddress} />
        <ChoiceSetting label="打开方式" value={mode} onChange={setMode} options={launchModes} />
      </AnswerSample>
      <AnswerSample name="canOpenUrl" run={() => canOpenUrl(address)} />
      <AnswerSample name="runUpgradeAction" run={() => runUpgradeAction(upgrade, LinkType[link])}>
        <ChoiceSetting label="方式" value={link} onChange={setLink} options={links} />
      </AnswerSample>
      <AnswerSample name="openHuaweiAppDetails" run={openHuaweiAppDetails} />
      <AnswerSample name="openXiaomiAutoStart" run={openXiaomiAutoStart} />
      <AnswerSample name="openXiaomiPermissionEditor" run={openXiaomiPermissionEditor} />
    </>
  )
}
