import { useState } from 'react'
import { classes } from '../../ui/classes'
import { TapGuard } from '../../ui/TapGuard'
import { TitledPageScaffold } from '../../ui/TitledPageScaffold'
import styles from './ProxyPage.module.css'
import type { ProxyVM } from './ProxyVM'

/** Through which machine the app's calls go, so that a developer can read them. */
export function ProxyPage({ viewModel }: { viewModel: ProxyVM }) {
  const [address, setAddress] = useState(viewModel.storedProxy)
  return (
    <TitledPageScaffold
      title="代理端口设置"
      titleView={<h1 className={classes(styles.title, 'medium16_333333')}>代理端口设置</h1>}
    >
      <label className={styles.field}>
        请输入您的代理，如192.168.1.2:8888
        <input value={address} inputMode="url" onChange={(event) => setAddress(event.target.value)} />
      </label>
      <TapGuard className={styles.save} onTap={() => viewModel.saveProxy(address)}>
        确定
      </TapGuard>
    </TitledPageScaffold>
  )
}
