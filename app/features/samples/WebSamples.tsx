import { useState } from 'react'
import { manifestValue } from '../../core/manifest'
import { appRouter } from '../../core/router'
import { toWebRoute, type WebPageArgs } from '../../core/webRoute'
import { openContactUsPage } from '../../ui/openContactUsPage'
import { ADScenarioEnum } from '../ad/ADScenarioEnum'
import { showRewardedAd } from '../ad/showRewardedAd'
import { AnswerSample } from './Sample'
import { ChoiceSetting, SwitchSetting, TextSetting } from './settings'

const scenarios = ['pointSign', 'newUserBenefits', 'daylyTask', 'welfareSign'] as const

export function WebSamples() {
  const [address, setAddress] = useState(`${manifestValue('web/url')}/index.html?a=1&b=2#/x`)
  const [needPopControl, setPopControl] = useState(true)
  const [nickname, setNickname] = useState('小啾 & 小朵')
  const [scenario, setScenario] = useState<(typeof scenarios)[number]>('pointSign')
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
      <AnswerSample
        name="showRewardedAd"
        about="1 看完，0 提前关闭，2 没有视频"
        run={() => showRewardedAd(ADScenarioEnum[scenario])}
      >
        <ChoiceSetting label="场景" value={scenario} onChange={setScenario} options={scenarios} />
      </AnswerSample>
    </>
  )
}
