import { useState } from 'react'
import { WelfareHomeModel } from '../../../shared/records/welfare'
import { apiGet } from '../../net/apiRequest'
import { ADScenarioEnum } from '../ad/ADScenarioEnum'
import { adHelper } from '../ad/AdHelper'
import { showRewardedAd } from '../ad/showRewardedAd'
import { earningTabTypeFromName } from '../welfare/earnings/earnings'
import { showRewardReceiveDialog } from '../welfare/RewardReceiveDialog'
import { claimWatchTaskReward } from '../welfare/taskReward'
import { AnswerSample } from './Sample'
import { ChoiceSetting, TextSetting } from './settings'

const owner = { rewardFlowBusy: false }

async function claimFirstTask() {
  const { tasks = [] } = (await apiGet('/api/reward/homepage', WelfareHomeModel)).dataOnSuccess ?? {}
  return tasks[0] && claimWatchTaskReward(owner, tasks[0].id)
}

export function RewardSamples() {
  return (
    <>
      <AnswerSample
        name="claimWatchTaskReward"
        about="第一个奖励任务：看完视频，领到奖励"
        run={claimFirstTask}
      />
      <RewardSample />
      <VideoSample />
    </>
  )
}

const types = ['coin', 'cash'] as const

function RewardSample() {
  const [type, setType] = useState<(typeof types)[number]>('coin')
  const [amount, setAmount] = useState('250')
  const [tag, setTag] = useState('今日最高')
  const show = () =>
    showRewardReceiveDialog({ type: earningTabTypeFromName(type), amount: Number(amount) || 0, tag })
  return (
    <AnswerSample name="RewardReceiveDialog" about="数值是分，或百分之一个金币" run={show}>
      <ChoiceSetting label="奖励" value={type} onChange={setType} options={types} />
      <TextSetting label="数值" value={amount} onChange={setAmount} />
      <TextSetting label="标签" value={tag} onChange={setTag} />
    </AnswerSample>
  )
}

const scenarios = ['pointSign', 'newUserBenefits', 'daylyTask', 'welfareSign'] as const

function VideoSample() {
  const [scenario, setScenario] = useState<(typeof scenarios)[number]>('pointSign')
  return (
    <AnswerSample
      name="showRewardedAd"
      about="1 看完，0 提前关闭，2 没有视频"
      run={() => showRewardedAd(adHelper().rewardedPointsScene, ADScenarioEnum[scenario])}
    >
      <ChoiceSetting label="场景" value={scenario} onChange={setScenario} options={scenarios} />
    </AnswerSample>
  )
}
