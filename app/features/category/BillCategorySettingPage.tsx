import type { ReactNode } from 'react'
import { FlowType } from '../../../shared/records/bill'
import { type BillCategoryModel, categoryListForType } from '../../../shared/records/category'
import { BottomButtonBar } from '../../ui/buttons'
import deleteIcon from '../../ui/icons/delete.svg'
import edit from '../../ui/icons/edit.svg'
import takeIn from '../../ui/icons/take-in.svg'
import takeOut from '../../ui/icons/take-out.svg'
import { LoadStatePageScaffold } from '../../ui/LoadStatePageScaffold'
import { RoundedImage } from '../../ui/pictures'
import { DragHandle, ReorderList } from '../../ui/ReorderList'
import { TapGuard } from '../../ui/TapGuard'
import { KeepAliveWrapper, TabBar } from '../../ui/tabs'
import { useObservable } from '../../ui/useObservable'
import styles from './BillCategorySettingPage.module.css'
import type { BillCategorySettingViewModel } from './BillCategorySettingViewModel'
import { categoryTabs } from './BillIconsDialog'

interface Props {
  viewModel: BillCategorySettingViewModel
}

export function BillCategorySettingPage({ viewModel }: Props) {
  const chosen = useObservable(viewModel.flowType)
  const types = categoryTabs.map(({ flowType }) => flowType)
  const { label } = types.find((type) => type === chosen) ?? FlowType.expense
  const choose = (label: string) => {
    viewModel.flowType.value = types.find((type) => type.label === label) ?? chosen
  }
  return (
    <LoadStatePageScaffold title="类目设置">
      <div className={styles.tabs}>
        <TabBar tabs={types.map(({ label }) => label)} chosen={label} onChoose={choose} height={25} />
      </div>
      {types.map((type) => (
        <KeepAliveWrapper key={type.value} isShown={type === chosen}>
          <CategoryLists type={type} viewModel={viewModel} />
        </KeepAliveWrapper>
      ))}
      <BottomButtonBar onTap={() => viewModel.openCategoryEditor()}>+ 自定义类目</BottomButtonBar>
    </LoadStatePageScaffold>
  )
}

function CategoryLists({ type, viewModel }: Props & { type: FlowType }) {
  const { active, in_active } = categoryListForType(useObservable(viewModel.shownConfig), type)
  return (
    <div className={styles.lists}>
      <h2 className="medium15_333333">使用中</h2>
      <div className={styles.list}>
        <ReorderList
          items={active}
          keyOf={({ id }) => id}
          onMove={(from, to) => void viewModel.reorderActiveCategories(from, to)}
        >
          {(category) => (
            <CategoryRow category={category} isActive canMove={active.length > 1} viewModel={viewModel}>
              <DragHandle />
            </CategoryRow>
          )}
        </ReorderList>
      </div>
      {in_active.length > 0 && (
        <>
          <h2 className="medium15_333333">未使用</h2>
          <div className={styles.list}>
            {in_active.map((category) => (
              <CategoryRow
                key={category.id}
                category={category}
                isActive={false}
                canMove
                viewModel={viewModel}
              >
                <TapGuard
                  className={styles.action}
                  aria-label={`删除 ${category.name}`}
                  onTap={() => viewModel.confirmCategoryDeletion(category)}
                >
                  <img src={deleteIcon} alt="" width={20} height={20} />
                </TapGuard>
              </CategoryRow>
            ))}
          </div>
        </>
      )}
    </div>
  )
}

interface RowProps extends Props {
  category: BillCategoryModel
  isActive: boolean
  /** The last one in use stays. */
  canMove: boolean
  /** At the right end. */
  children: ReactNode
}

function CategoryRow({ category, isActive, canMove, viewModel, children }: RowProps) {
  return (
    <div className={styles.row}>
      <TapGuard
        className={styles.action}
        aria-label={`${isActive ? '停用' : '使用'} ${category.name}`}
        disabled={!canMove}
        onTap={() => viewModel.toggleCategoryActive(category, isActive)}
      >
        {canMove && <img src={isActive ? takeOut : takeIn} alt="" width={20} height={20} />}
      </TapGuard>
      <RoundedImage source={category.icon} width={24} />
      <span className="medium14_333333">{category.name}</span>
      <TapGuard
        className={styles.action}
        aria-label={`编辑 ${category.name}`}
        onTap={() => viewModel.openCategoryEditor(category)}
      >
        <img src={edit} alt="" width={20} height={20} />
      </TapGuard>
      {children}
    </div>
  )
}
