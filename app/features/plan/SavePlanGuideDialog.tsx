import { PrimaryButton } from '../../ui/buttons'
import { dismissOverlay, showOverlay } from '../../ui/overlay'
import pair from '../../ui/pictures/match-pair.svg'
import { TapGuard } from '../../ui/TapGuard'
import { openSavingPlanNamePage } from './openSavingPlanNamePage'
import styles from './SavePlanGuideDialog.module.css'

const tag = 'save_plan_guide_dialog'

/** Leads two people who want to save to their first plan. Ends when it is gone. */
export function showSavePlanGuideDialog(): Promise<void> {
  const dialog = <SavePlanGuideDialog title="创建我们共同的存钱计划" />
  return showOverlay<void>(dialog, { tag, align: 'bottom', maskColor: 'transparent' })
}

function SavePlanGuideDialog({ title }: { title: string }) {
  const create = () => {
    dismissOverlay(tag)
    void openSavingPlanNamePage()
  }
  return (
    <section className={styles.sheet} aria-label={title}>
      <header>
        <h2 className="medium17_333333">{title}</h2>
        <TapGuard className="regular15_999999" onTap={() => dismissOverlay(tag)}>
          跳过
        </TapGuard>
      </header>
      <img src={pair} alt="" height={160} />
      <PrimaryButton onTap={create}>去创建</PrimaryButton>
    </section>
  )
}
