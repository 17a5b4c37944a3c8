import { BottomButtonBar } from '../../ui/buttons'
import unchecked from '../../ui/icons/checkbox-off.svg'
import checked from '../../ui/icons/checkbox-on.svg'
import { TitledPageScaffold } from '../../ui/TitledPageScaffold'
import { useObservable } from '../../ui/useObservable'
import { Notices } from './Notices'
import styles from './UnsubscribePage.module.css'
import type { UnsubscribeViewModel } from './UnsubscribeViewModel'

const notices = [
  '注销账号将清除所有数据，包括本地的记账数据，且无法找回。',
  '注销账户前，需提前注销掉所有的个人或双人小金库，避免有资金未提前转出的情况。',
]

export function UnsubscribePage({ viewModel }: { viewModel: UnsubscribeViewModel }) {
  const hasRead = useObservable(viewModel.hasRead)
  const footer = (
    <>
      <label className={styles.consent}>
        <input
          type="checkbox"
          checked={hasRead}
          onChange={() => {
            viewModel.hasRead.value = !hasRead
          }}
        />
        <img src={hasRead ? checked : unchecked} alt="" width={18} height={18} />
        我已阅读上文并确认注销账号
      </label>
      <BottomButtonBar onTap={hasRead ? () => viewModel.confirm() : undefined}>确认注销账号</BottomButtonBar>
    </>
  )
  return (
    <TitledPageScaffold title="注销账号" footer={footer}>
      <Notices intro="您好，注销账号前，请先阅读以下内容：" notices={notices} />
    </TitledPageScaffold>
  )
}
