import type { ChannelMethods } from '../bridge'
import { closeHostPage, hostPage, openHostPage } from './hostPage'

const closedEarly = 0

export const rewardedVideoChannel: ChannelMethods = {
  async show(scenario: string) {
    const { RewardedVideoPage } = await import('./RewardedVideoPage')
    return new Promise<number>((resolve) => {
      const end = (result: number) => {
        resolve(result)
        closeHostPage()
      }
      const page = <RewardedVideoPage scenario={scenario} onEnd={end} />
      openHostPage(page)
      const unsubscribe = hostPage().subscribe(() => {
        if (hostPage().value === page) return
        unsubscribe()
        resolve(closedEarly)
      })
    })
  },
}
