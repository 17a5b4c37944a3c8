import { useEffect, useEffectEvent, useRef, useState } from 'react'
import { MultipleBillWayModel } from '../../../../shared/records/billChoices'
import { openUrl } from '../../../host/urlLauncher'
import { ShadowCard } from '../../../ui/buttons'
import { TapGuard } from '../../../ui/TapGuard'
import { SwipedPages, TabBar } from '../../../ui/tabs'
import { showToast } from '../../../ui/toast'
import styles from './ScreenshotTutorialCard.module.css'
import { ListPicture, ReturnPicture, TapsPicture } from './StepPictures'

const ways = MultipleBillWayModel.members
const labels = ways.map(({ label }) => label)

/** How to capture the bill list of each kind of app. The first is chosen; a swipe only leafs through them, a tap chooses. */
export function ScreenshotTutorialCard({ onChoose }: { onChoose(index: number, name: string): void }) {
  const [shown, setShown] = useState<MultipleBillWayModel>(MultipleBillWayModel.wechat)
  const choose = (label: (typeof labels)[number]) => {
    const index = labels.indexOf(label)
    setShown(ways[index] ?? shown)
    onChoose(index, label)
  }
  const hasBegun = useRef(false)
  const begin = useEffectEvent(() => {
    // It also runs when the page shows again.
    if (!hasBegun.current) choose(shown.label)
    hasBegun.current = true
  })
  useEffect(() => begin(), [])
  return (
    <ShadowCard className={styles.card}>
      <TabBar tabs={labels} chosen={shown.label} onChoose={choose} height={48} />
      <SwipedPages tabs={ways} chosen={shown} onChoose={(way) => setShown(way)}>
        {(way) => <Steps way={way} />}
      </SwipedPages>
    </ShadowCard>
  )
}

function Steps({ way }: { way: MultipleBillWayModel }) {
  const { label, path, link } = way
  const [, ...taps] = path.split('-')
  return (
    <div className={styles.steps}>
      <h3 className="medium14_333333">第一步:打开【{path}】</h3>
      <TapsPicture taps={taps} />
      {link && (
        <TapGuard className={styles.link} onTap={() => openPaymentApp(way)}>
          去{label}截图 &gt;
        </TapGuard>
      )}
      <hr />
      <h3 className="medium14_333333">第二步：对想要记录的账单进行截图</h3>
      <ListPicture way={way} />
      <hr />
      <h3 className="medium14_333333">第三步：回到【啾朵口袋】，上传截图</h3>
      <ReturnPicture />
    </div>
  )
}

async function openPaymentApp({ link, label }: MultipleBillWayModel): Promise<void> {
  const isOpen = await openUrl(link).catch(() => false)
  if (!isOpen) showToast(`请先安装并登录${label}。`)
}
