import { isWebAddress } from '../../core/webRoute'
import type { ChannelMethods } from '../bridge'
import { PanelSetting } from '../PanelSetting'
import { openHostPage } from './hostPage'
import { PhonePage } from './PhonePage'
import styles from './PhonePage.module.css'

/** Shows which app was asked for what. */
export function openOtherApp(title: string, asked: string): void {
  void openHostPage(
    <PhonePage label="其他应用" title={title}>
      <div className={styles.card}>
        {isWebAddress(asked) ? (
          <a href={asked} target="_blank" rel="noreferrer">
            {asked}
          </a>
        ) : (
          asked
        )}
      </div>
      <p>这里模拟手机上的其他应用。</p>
    </PhonePage>,
  )
}

const makerPageNames = {
  appDetails: '应用详情',
  miAutoStartManager: '自启动管理',
  miPermitEditor: '权限管理',
}

/** Whether the phone has these pages: only some makers do. */
export const makerPages = Object.entries(makerPageNames).map(([method, name]) => ({
  method,
  name,
  exists: new PanelSetting(`makerPage.${method}`, true),
}))

export const makerPagesChannel: ChannelMethods = Object.fromEntries(
  makerPages.map(({ method, name, exists }) => [
    method,
    () => {
      if (exists.value) openOtherApp(name, method)
      return exists.value
    },
  ]),
)

export const appSettingsChannel: ChannelMethods = { device: () => openOtherApp('设置', '手机设置') }
