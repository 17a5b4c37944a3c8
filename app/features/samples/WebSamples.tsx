import { useState } from 'react'
import { manifestValue } from '../../core/manifest'
import { appRouter } from '../../core/router'
import { toWebRoute, type WebPageArgs } from '../../core/webRoute'
import { openContactUsPage } from '../../ui/openContactUsPage'
import { WordCloudView } from '../report/monthly/WordCloudView'
import { AnswerSample, Sample } from './Sample'
import { ChoiceSetting, SwitchSetting, TextSetting } from './settings'

export function WebSamples() {
  const [address, setAddress] = useState(`${manifestValue('web/url')}/index.html?a=1&b=2#/x`)
  const [needPopControl, setPopControl] = useState(true)
  const [nickname, setNickname] = useState('小啾 & 小朵')
  const feedback: WebPageArgs = {
    url: new URL('/feedback', manifestValue('web/url')).href,
    form: { nickname, avatar: '1', openid: '1' },
  }
  return (
    <>
      <AnswerSample name="toWebRoute" run={() => void appRouter().push(toWebRoute(address))}>
        <TextSetting label="网址" value={address} onChange={setAddress} />
      </AnswerSample>
      <AnswerSample name="openContactUsPage" run={() => void openContactUsPage()} />
      <AnswerSample
        name="WebPageArgs"
        about="没有标题栏，用上面的网址，按返回键离开"
        run={() => void appRouter().push('/web', { url: address, needPopControl } satisfies WebPageArgs)}
      >
        <SwitchSetting label="返回键先在网页内后退" value={needPopControl} onChange={setPopControl} />
      </AnswerSample>
      <AnswerSample
        name="WebPageArgs.form"
        about="用 POST 打开外部反馈服务"
        run={() => void appRouter().push('/web', feedback)}
      >
        <TextSetting label="昵称" value={nickname} onChange={setNickname} />
      </AnswerSample>
      <WordCloudSample />
    </>
  )
}

const cloudStyles = ['cloudWhite', 'cloudYellow', 'squareYellow'] as const

function WordCloudSample() {
  const [text, setText] = useState('早饭 地铁 菜市场 橙子 电影票 羽毛球 房租')
  const [style, setStyle] = useState<(typeof cloudStyles)[number]>('cloudYellow')
  const [snapshot, setSnapshot] = useState(false)
  const names = text.split(' ').filter(Boolean)
  const words = names.map((name, index) => ({ name, weight: names.length - index }))
  return (
    <Sample name="WordCloudView" about="越靠前的词越大，用空格分开">
      <TextSetting label="词" value={text} onChange={setText} />
      <ChoiceSetting label="样式" value={style} onChange={setStyle} options={cloudStyles} />
      <SwitchSetting label="画完换成图片" value={snapshot} onChange={setSnapshot} />
      <WordCloudView words={words} style={style} width={307} height={207} snapshot={snapshot} />
    </Sample>
  )
}
