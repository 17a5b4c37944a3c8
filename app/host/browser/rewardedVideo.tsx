import type { ChannelMethods } from '../bridge'
import { closeHostPage, openHostPage } from './hostPage'

const closedEarly = 0

export const rewardedVideoChannel: ChannelMethods = {
  async show(scenario: string) {
    const { RewardedVideoPage } = await import('./RewardedVideoPage')
    let result: number = closedEarly
    const end = (chosen: number) => {
      result = chosen
      closeHostPage()
    }
    await openHostPage(<RewardedVideoPage scenario={scenario} onEnd={end} />)
    return result
  },
}
