import { PrimaryButton, ShadowCard } from '../../../ui/buttons'
import { Field, TextField } from '../../../ui/fields'
import { LayoutStyle } from '../../../ui/LayoutStyle'
import { LoadStatePageScaffold } from '../../../ui/LoadStatePageScaffold'
import { ThinDivider } from '../../../ui/marks'
import { RoundedImage } from '../../../ui/pictures'
import { TapGuard } from '../../../ui/TapGuard'
import { useObservable } from '../../../ui/useObservable'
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
          <RoundedImage source={viewModel.wishCoverUrl} width={375} height={271} fade={0} />
          <TapGuard onTap={() => viewModel.openWishCoverPicker()}>更换图片</TapGuard>
        </div>
        <ShadowCard className={styles.card}>
          <TextField
            label="心愿的名称是？"
            value={name.value}
            hint={`点击输入心愿名称 (${longestName}个字)`}
            maxLength={longestName}
            onType={(text) => {
              name.value = text
            }}
          />
          <ThinDivider />
          <Field
            label="大概会花费多少金额？"
            value={amount.value > 0 && viewModel.wishAmountText}
            hint="点击输入金额"
            onTap={() => viewModel.enterAmount()}
          />
          <ThinDivider />
          <Field
            label="预计什么时候去实现这个心愿？"
            value={targetDate.value}
            hint="点击选择时间"
            onTap={() => viewModel.pickTargetDate()}
          />
        </ShadowCard>
        <ShadowCard className={styles.card}>
          <Field
            label="还有什么想要备注的吗？"
            value={remark.value}
            hint="点击输入备注信息（25个字）"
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
