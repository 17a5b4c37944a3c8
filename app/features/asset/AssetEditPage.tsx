import { PrimaryButton, ShadowCard } from '../../ui/buttons'
import edit from '../../ui/icons/edit.svg'
import { ThinDivider } from '../../ui/marks'
import { RoundedImage } from '../../ui/pictures'
import { SettingsRow } from '../../ui/rows'
import { TitledPageScaffold } from '../../ui/TitledPageScaffold'
import { useObservable } from '../../ui/useObservable'
import styles from './AssetEditPage.module.css'
import type { AssetEditVM } from './AssetEditVM'
import { FieldBox, typedAmount } from './FieldBox'

export function AssetEditPage({ viewModel }: { viewModel: AssetEditVM }) {
  useObservable(viewModel)
  const { icon, type_name } = viewModel.account.value
  const pencil = <img src={edit} alt="" width={20} height={20} />
  return (
    <TitledPageScaffold
      title={viewModel.isNew ? '添加账户' : '编辑账户'}
      footer={
        <div className={styles.footer}>
          <PrimaryButton isIncomplete={!viewModel.canSaveAccount} onTap={() => viewModel.saveAssetAccount()}>
            保存
          </PrimaryButton>
        </div>
      }
    >
      <SettingsRow
        isCard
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
        isUnset={!type_name}
        onTap={() => viewModel.pickType()}
      />
      <ShadowCard className={styles.form}>
        <label className={styles.name}>
          <span className="medium14_333333">账户名称</span>
          <span>
            <input
              className="medium13_333333"
              placeholder="点击输入"
              value={viewModel.nameText.value}
              onChange={({ target, nativeEvent }) =>
                viewModel.typeName(target.value, (nativeEvent as InputEvent).isComposing)
              }
              onCompositionEnd={(event) => viewModel.typeName(event.currentTarget.value)}
            />
            {pencil}
          </span>
        </label>
        <ThinDivider />
        <div className={styles.balance}>
          <span className="medium14_333333">账户余额</span>
          <FieldBox
            label="账户余额"
            value={typedAmount(viewModel.balanceText.value)}
            hint="点击输入"
            trailing={pencil}
            onTap={() => viewModel.typeBalance()}
          />
        </div>
      </ShadowCard>
    </TitledPageScaffold>
  )
}
