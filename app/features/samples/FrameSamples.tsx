import { type ReactNode, useRef, useState } from 'react'
import { pause } from '../../core/pause'
import { LoadStatePageScaffold, type NetLoadState } from '../../ui/LoadStatePageScaffold'
import { PullToRefresh } from '../../ui/PullToRefresh'
import { SettingsRow } from '../../ui/rows'
import { TitledPageScaffold } from '../../ui/TitledPageScaffold'
import { showToast } from '../../ui/toast'
import styles from './FrameSamples.module.css'
import { Sample } from './Sample'
import { ChoiceSetting, SwitchSetting } from './settings'

const loadStates = ['done', 'loading', 'error'] as const
const aMoment = () => pause(800)

export function FrameSamples() {
  return (
    <>
      <LoadStateSample />
      <Sample name="TitledPageScaffold">
        <SmallPage>
          <TitledPageScaffold
            title="账单导入列表"
            closeIcon
            onBack={() => showToast('关闭')}
            trailing={<button type="button">编辑</button>}
          >
            一页内容
          </TitledPageScaffold>
        </SmallPage>
      </Sample>
      <RefreshListSample />
    </>
  )
}

const SmallPage = ({ children }: { children: ReactNode }) => <div className={styles.page}>{children}</div>

function LoadStateSample() {
  const [loadState, setLoadState] = useState<NetLoadState>('loading')
  const [isBarAtTop, setBarAtTop] = useState(false)
  const retry = async () => {
    setLoadState('loading')
    await aMoment()
    setLoadState('done')
  }
  return (
    <Sample name="LoadStatePageScaffold">
      <ChoiceSetting label="状态" value={loadState} onChange={setLoadState} options={loadStates} />
      <SwitchSetting label="标题栏在最上方" value={isBarAtTop} onChange={setBarAtTop} />
      <SmallPage>
        <LoadStatePageScaffold
          title="一个名字长得在标题栏里放不下的页面"
          loadState={loadState}
          isBarAtTop={isBarAtTop}
          onRetry={retry}
          onBack={() => showToast('返回')}
        >
          <p className={styles.content}>加载好了</p>
        </LoadStatePageScaffold>
      </SmallPage>
    </Sample>
  )
}

const longest = 40

function RefreshListSample() {
  const [count, setCount] = useState(5)
  const scroller = useRef<HTMLDivElement>(null)
  const refresh = async () => {
    await aMoment()
    setCount(5)
  }
  const loadMore = async () => {
    await aMoment()
    setCount((old) => old + 5)
  }
  return (
    <Sample name="PullToRefresh" about="下拉刷新；到底自动加载，共 40 行">
      <SmallPage>
        <PullToRefresh
          scroller={scroller}
          onRefresh={refresh}
          onLoadMore={count < longest ? loadMore : undefined}
        >
          {Array.from({ length: count }, (_, index) => (
            <SettingsRow key={String(index)} title={`第 ${index + 1} 行`} onTap={() => {}} />
          ))}
        </PullToRefresh>
      </SmallPage>
    </Sample>
  )
}
