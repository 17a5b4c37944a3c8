import { longestButlerName } from '../../../../shared/records/butler'
import { PrimaryButton, ShadowCard } from '../../../ui/buttons'
import edit from '../../../ui/icons/edit.svg'
import { leaveOnEnter } from '../../../ui/leaveOnEnter'
import { SettingsRow } from '../../../ui/rows'
import { TitledPageScaffold } from '../../../ui/TitledPageScaffold'
import { useObservable } from '../../../ui/useObservable'
import styles from './ButlerSettingsPage.module.css'
import type { ButlerNames, ButlerSettingsViewModel } from './ButlerSettingsViewModel'

export function ButlerSettingsPage({ viewModel }: { viewModel: ButlerSettingsViewModel }) {
  useObservable(viewModel)
  const { hasVirtualPartner, isComplete, characterTitle } = viewModel
  return (
    <TitledPageScaffold
      title="小管家设置"
      footer={
        <div className={styles.footer}>
          <PrimaryButton isIncomplete={!isComplete} onTap={() => viewModel.saveButlerSettings()}>
            保存
          </PrimaryButton>
        </div>
      }
    >
      <ShadowCard className={styles.names}>
        <NameField viewModel={viewModel} name="keeper_name" label="小管家的昵称" />
        <NameField
          viewModel={viewModel}
          name="self_nickname"
          label={hasVirtualPartner ? '对我的称呼' : '小管家对我的称呼'}
        />
        {!hasVirtualPartner && (
          <NameField viewModel={viewModel} name="ta_nickname" label="小管家对另一半的称呼" />
        )}
      </ShadowCard>
      <SettingsRow
        isCard
        title={characterTitle}
        value={viewModel.selectedCharacter.valueOrNull?.character_name || '自定义'}
        valueStyle="regular14_666666"
        onTap={() => viewModel.chooseCharacter()}
      />
    </TitledPageScaffold>
  )
}

interface NameFieldProps {
  viewModel: ButlerSettingsViewModel
  name: keyof ButlerNames
  label: string
}

function NameField({ viewModel, name, label }: NameFieldProps) {
  return (
    <label className={styles.name}>
      <span className="medium14_333333">{label}</span>
      <span className={styles.field}>
        <input
          placeholder="点击输入"
          enterKeyHint="done"
          maxLength={longestButlerName}
          value={viewModel.names.value[name]}
          onChange={({ target }) => viewModel.rename(name, target.value)}
          onKeyDown={leaveOnEnter}
        />
        <img src={edit} alt="" width={20} height={20} />
      </span>
    </label>
  )
}
