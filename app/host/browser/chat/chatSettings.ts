import { PanelSetting } from '../../PanelSetting'

/** The chat has no connection, and everything that needs it waits; all other calls work. */
export const chatCut = new PanelSetting<boolean>('chat.cut', false)
/** Once each. */
export const nextLoginFails = new PanelSetting<boolean>('chat.nextLoginFails', false)
export const nextHistoryFails = new PanelSetting<boolean>('chat.nextHistoryFails', false)

/** What the panel shows: how many messages wait, and up to which one both have read. */
export const chatReadState = new PanelSetting<string>('chat.readState', '')

/** True once after the panel has asked for a failure. */
export function takeFailure(setting: PanelSetting<boolean>): boolean {
  const isWanted = setting.value
  if (isWanted) setting.value = false
  return isWanted
}
