import { PrimaryButton, ShadowCard } from '../../ui/buttons'
import more from '../../ui/icons/more.svg'
import plus from '../../ui/icons/plus.svg'
import { showActionSheet } from '../../ui/sheets/ActionSheet'
import { TapGuard } from '../../ui/TapGuard'
import { TitledPageScaffold } from '../../ui/TitledPageScaffold'
import { useObservable } from '../../ui/useObservable'
import { AssetIconButton } from '../../ui/widgets/AssetIconButton'
import { runWhenMatched } from '../match/openPartnerMatch'
import styles from './AppWidgetEditorPage.module.css'
import type { AppWidgetEditorVM } from './AppWidgetEditorVM'
import { AppWidgetTemplatePreview } from './AppWidgetTemplatePreview'

export function AppWidgetEditorPage({ viewModel }: { viewModel: AppWidgetEditorVM }) {
  const items = useObservable(viewModel.slotItems)
  const { type, isNew, slotIcons } = viewModel
  const offerDeletion = () => {
    const label = <span className="medium17_E26955">删除</span>
    showActionSheet([{ label, onTap: () => viewModel.deleteAppWidget() }])
  }
  const menu = (
    <TapGuard className={styles.more} aria-label="更多" onTap={() => runWhenMatched(offerDeletion)}>
      <img src={more} alt="" width={20} height={20} />
    </TapGuard>
  )
  return (
    <TitledPageScaffold
      title="编辑小组件"
      actions={!isNew && menu}
      footer={
        <div className={styles.footer}>
          <PrimaryButton
            className={styles.save}
            isIncomplete={items.length === 0}
            onTap={() => viewModel.confirmAppWidgetEdit()}
          >
            保存到我的组件
          </PrimaryButton>
        </div>
      }
    >
      <div className={styles.body}>
        <AppWidgetTemplatePreview type={type} icons={slotIcons} />
        <ShadowCard className={styles.card}>
          <h2 className="medium15_333333">选择快捷记账类目</h2>
          <div className={styles.slots}>
            {slotIcons.map((icon, index) => {
              const item = items[index]
              const pick = () => runWhenMatched(() => viewModel.pickSlotCategory(index))
              const look = item
                ? { source: icon, size: 32, padding: 12, color: 'var(--yellow)' }
                : { source: plus, size: 16, padding: 20, color: 'var(--line)' }
              return (
                <AssetIconButton
                  // biome-ignore lint/suspicious/noArrayIndexKey: a place is its number
                  key={index}
                  {...look}
                  label={item?.amount_type_name ?? `添加类目 ${index + 1}`}
                  onTap={pick}
                  onRemove={() => runWhenMatched(() => viewModel.removeSlotCategory(index))}
                />
              )
            })}
          </div>
        </ShadowCard>
      </div>
    </TitledPageScaffold>
  )
}
