import { type ReactNode, useState } from 'react'
import { formatAmountWithWan } from '../../../core/amounts'
import { onScreenKeyboard } from '../../../host/onScreenKeyboard'
import { BottomButtonBar } from '../../../ui/buttons'
import { DashedLinePainter } from '../../../ui/drawings/lines'
import edit from '../../../ui/icons/edit.svg'
import { LoadStatePageScaffold } from '../../../ui/LoadStatePageScaffold'
import { SlideUpInWidget } from '../../../ui/motion/SlideUpInWidget'
import { RoundedImage } from '../../../ui/pictures'
import background from '../../../ui/pictures/wish-plan-background.svg'
import { pointsOf } from '../../../ui/screen'
import { TapGuard } from '../../../ui/TapGuard'
import { useObservable } from '../../../ui/useObservable'
import styles from './WishCompletePage.module.css'
import type { WishCompleteViewModel } from './WishCompleteViewModel'

const longestStory = 80
const coverWidth = 311

export function WishCompletePage({ viewModel }: { viewModel: WishCompleteViewModel }) {
  useObservable(viewModel)
  const { title, target, remark, cover } = viewModel
  const { height } = useObservable(onScreenKeyboard())
  const [isWriting, setWriting] = useState(false)
  const raised = isWriting ? pointsOf(height) / 3 : 0
  return (
    <LoadStatePageScaffold
      title="完成心愿"
      titleView={<h1 className="medium15_333333">完成心愿</h1>}
      barHeight={44}
      backdrop={<img src={background} alt="" className={styles.background} />}
    >
      <div className={styles.content} style={{ translate: `0 ${-raised}px` }}>
        <TapGuard className={styles.cover} aria-label="更换图片" onTap={() => viewModel.pickWishCover()}>
          <RoundedImage
            source={cover.value}
            width={coverWidth}
            height={coverWidth * 0.6012861736334405}
            radius={2}
          />
          <div className={styles.change}>
            <SlideUpInWidget delay={300}>
              <span>更换图片</span>
            </SlideUpInWidget>
          </div>
        </TapGuard>
        <EditedLine label="心愿名称" onTap={() => viewModel.editWishTitle()}>
          <span className="medium17_333333">{title.value}</span>
        </EditedLine>
        <EditedLine label="花费金额" onTap={() => viewModel.editSpentAmount()}>
          <span className={styles.spent}>花费了</span>
          <strong>{formatAmountWithWan(target.value)}</strong>
        </EditedLine>
        <label className={styles.story}>
          <textarea
            value={remark.value}
            maxLength={longestStory}
            placeholder="来记录一些属于你们心愿的小故事吧～"
            enterKeyHint="done"
            onFocus={() => setWriting(true)}
            onBlur={() => setWriting(false)}
            onChange={({ target }) => {
              remark.value = target.value
            }}
          />
          <span className="regular13_B4B4B4">
            （{remark.value.length}/{longestStory}）
          </span>
        </label>
      </div>
      <BottomButtonBar background="none" onTap={() => viewModel.submitWishCompletion()}>
        确定完成
      </BottomButtonBar>
    </LoadStatePageScaffold>
  )
}

interface EditedLineProps {
  label: string
  children: ReactNode
  onTap(): unknown
}

function EditedLine({ label, children, onTap }: EditedLineProps) {
  return (
    <div className={styles.line}>
      <TapGuard aria-label={label} onTap={onTap}>
        {children}
        <img src={edit} alt="" width={20} height={20} />
      </TapGuard>
      <DashedLinePainter dash={5} />
    </div>
  )
}
