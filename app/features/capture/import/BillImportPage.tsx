import { PrimaryButton, ShadowCard } from '../../../ui/buttons'
import { classes } from '../../../ui/classes'
import { openContactUsPage } from '../../../ui/openContactUsPage'
import { TapGuard } from '../../../ui/TapGuard'
import { TitledPageScaffold } from '../../../ui/TitledPageScaffold'
import { useObservable } from '../../../ui/useObservable'
import styles from './BillImportPage.module.css'
import type { ImportSelectViewModel } from './ImportSelectViewModel'
import { PickedFileRow } from './PickedFileRow'
import { SourceChoice } from './SourceChoice'

interface Props {
  viewModel: ImportSelectViewModel
}

export function BillImportPage({ viewModel }: Props) {
  useObservable(viewModel)
  const isPicked = viewModel.pickedFile.value !== ''
  return (
    <TitledPageScaffold title="账单导入" footer={<StartImportButton viewModel={viewModel} />}>
      <ShadowCard className={styles.card}>
        <h2 className="medium16_333333">导入来源</h2>
        <SourceChoice className={styles.sources} viewModel={viewModel} />
        <p className="regular13_999999">
          暂不支持导入其他 APP 的账单文件格式，若有需要请联系我们一对一为你解决问题。{' '}
          <TapGuard className={styles.link} onTap={openContactUsPage}>
            联系我们 &gt;
          </TapGuard>
        </p>
      </ShadowCard>
      <ShadowCard className={styles.card}>
        <h2 className="medium16_333333">选择导入文件</h2>
        {isPicked && <PickedFileRow viewModel={viewModel} />}
        <div className={classes(styles.ways, isPicked && styles.off)}>
          <TapGuard onTap={() => viewModel.openShareGuide()}>微信/qq导入</TapGuard>
          <TapGuard onTap={() => viewModel.pickImportFile()}>文件导入</TapGuard>
        </div>
      </ShadowCard>
      <ShadowCard className={styles.card}>
        <h2 className="medium16_333333">导入说明</h2>
        <p className="regular13_666666">
          1、支持导入微信、支付宝、鲨鱼记账、喵喵记账、随手记的账单，更多平台的账单啾朵口袋持续适配中。{' '}
          <TapGuard className={styles.link} onTap={() => viewModel.openExportTutorial()}>
            各平台导出数据教程&gt;
          </TapGuard>
        </p>
        <p className="regular13_666666">2、支持Excel或CSV格式的文件，单次账单文件大小2MB以内.</p>
      </ShadowCard>
    </TitledPageScaffold>
  )
}

/** Always there for a tap: it says what is missing. */
export function StartImportButton({ viewModel }: Props) {
  return (
    <div className={styles.footer}>
      <PrimaryButton isIncomplete={!viewModel.canImport} onTap={() => viewModel.startFileImport()}>
        开始导入
      </PrimaryButton>
    </div>
  )
}
