import { typedAmount } from '../../core/amounts'
import { PrimaryButton, ShadowCard } from '../../ui/buttons'
import { Field, TextField } from '../../ui/fields'
import { ThinDivider } from '../../ui/marks'
import { RoundedImage } from '../../ui/pictures'
import { SettingsRow } from '../../ui/rows'
import { TitledPageScaffold } from '../../ui/TitledPageScaffold'
import { useObservable } from '../../ui/useObservable'
import styles from './AssetEditPage.module.css'
import type { AssetEditVM } from './AssetEditVM'

export function AssetEditPage({ viewModel }: { viewModel: AssetEditVM }) {
  useObservable(viewModel)
  const { icon, type_name } = viewModel.account.value
  return (
    <TitledPageScaffold
      title={viewModel.isNew ? '添加账户' : '编辑账户'}
      bodyTop={104}
      footer={
        <div className={styles.footer}>
          <PrimaryButton isIncomplete={!viewModel.canSaveAccount} onTap={() => viewModel.saveAssetAccount()}>
            保存
          </PrimaryButton>
        </div>
      }
    >
      <div className={styles.kind}>
        <SettingsRow
          isCard
          hasMargin={false}
          padding="16px 16px 20px"
          title="资产账户"
          value={
            type_name ? (
              <span className={styles.type}>
                <RoundedImage source={icon} width={20} />
                {type_name}
              </span>
            ) : (
              '请选择资产账户'
            )
          }
          valueStyle={type_name ? 'medium14_333333' : 'regular14_999999'}
          onTap={() => viewModel.pickType()}
        />
      </div>
      <ShadowCard className={styles.form}>
        <TextField
          label="账户名称"
          value={viewModel.nameText.value}
          hint="点击输入"
          onType={(text, isComposing) => viewModel.typeName(text, isComposing)}
        />
        <ThinDivider />
        <Field
          label="账户余额"
          value={typedAmount(viewModel.balanceText.value)}
          hint="点击输入"
          onTap={() => viewModel.typeBalance()}
        />
      </ShadowCard>
    </TitledPageScaffold>
  )
}
