import type { ReactNode } from 'react'
import { PrimaryButton, ShadowCard } from '../../../ui/buttons'
import edit from '../../../ui/icons/edit.svg'
import { LayoutStyle } from '../../../ui/LayoutStyle'
import { LoadStatePageScaffold } from '../../../ui/LoadStatePageScaffold'
import { ThinDivider } from '../../../ui/marks'
import { RoundedImage } from '../../../ui/pictures'
import { TapGuard } from '../../../ui/TapGuard'
import { useObservable } from '../../../ui/useObservable'
import { defaultPlanCover } from '../../plan/defaultPlanCover'
import styles from './WishEditorPage.module.css'
import type { WishEditorViewModel } from './WishEditorViewModel'

const longestName = 8

export function WishEditorPage({ viewModel }: { viewModel: WishEditorViewModel }) {
  useObservable(viewModel)
  const { name, amount, targetDate, remark } = viewModel
  return (
    <LoadStatePageScaffold title="创建心愿" layout={LayoutStyle.fromTop}>
      <div className={styles.scroller}>
        <div className={styles.cover}>
          <RoundedImage source={viewModel.cover.value || defaultPlanCover()} width={375} height={271} />
          <TapGuard onTap={() => viewModel.openWishCoverPicker()}>更换图片</TapGuard>
        </div>
        <ShadowCard className={styles.card}>
          <label className={styles.question}>
            心愿的名称是？
            <span className={styles.box}>
              <input
                value={name.value}
                maxLength={longestName}
                placeholder={`点击输入心愿名称 (${longestName}个字)`}
                onChange={({ target }) => {
                  name.value = target.value
                }}
              />
              <Pen />
            </span>
          </label>
          <ThinDivider />
          <Question
            text="大概会花费多少金额？"
            hint="点击输入金额"
            answer={amount.value > 0 && viewModel.wishAmountText}
            onTap={() => viewModel.enterAmount()}
          />
          <ThinDivider />
          <Question
            text="预计什么时候去实现这个心愿？"
            hint="点击选择时间"
            answer={targetDate.value}
            onTap={() => viewModel.pickTargetDate()}
          />
        </ShadowCard>
        <ShadowCard className={styles.card}>
          <Question
            text="还有什么想要备注的吗？"
            hint="点击输入备注信息（25个字）"
            answer={remark.value}
            onTap={() => viewModel.enterRemark()}
          />
        </ShadowCard>
      </div>
      <footer className={styles.footer}>
        <PrimaryButton isIncomplete={!viewModel.canSave} onTap={() => viewModel.saveAndClose()}>
          保存
        </PrimaryButton>
      </footer>
    </LoadStatePageScaffold>
  )
}

const Pen = () => <img src={edit} alt="" width={20} height={20} />

interface QuestionProps {
  text: string
  hint: string
  answer: ReactNode
  onTap(): unknown
}

function Question({ text, hint, answer, onTap }: QuestionProps) {
  return (
    <div className={styles.question}>
      {text}
      <TapGuard className={styles.box} aria-label={text} onTap={onTap}>
        <span className={answer ? undefined : styles.hint}>{answer || hint}</span>
        <Pen />
      </TapGuard>
    </div>
  )
}
