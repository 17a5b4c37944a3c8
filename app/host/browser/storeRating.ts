import type { ChannelMethods } from '../bridge'
import { PanelSetting } from '../PanelSetting'
import { openOtherApp } from './otherApps'

export const storeAnswers = ['storeOpened', 'browserOpened', 'errorOccurred'] as const
export type LaunchStoreResult = (typeof storeAnswers)[number]
export const storeAnswer = new PanelSetting<LaunchStoreResult>('store.answer', 'storeOpened')
/** When the app last asked for which page of the store. */
export const lastStorePage = new PanelSetting<string>('store.lastPage', '')

export const ratingChannel: ChannelMethods = {
  launchStore({ appId }: { appId: string }): LaunchStoreResult {
    lastStorePage.value = `${appId}, ${new Date().toLocaleTimeString()}`
    if (storeAnswer.value === 'storeOpened') openOtherApp('应用商店', appId)
    if (storeAnswer.value === 'browserOpened') openOtherApp('浏览器', appId)
    return storeAnswer.value
  },
}
