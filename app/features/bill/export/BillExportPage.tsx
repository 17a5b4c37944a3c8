import { useRef } from 'react'
import { formatDate } from '../../../../shared/dates'
import type { Observable } from '../../../core/Observable'
import { BottomButtonBar, ShadowCard } from '../../../ui/buttons'
import { SettingsRow } from '../../../ui/rows'
import { TitledPageScaffold } from '../../../ui/TitledPageScaffold'
import { useObservable } from '../../../ui/useObservable'
import styles from './BillExportPage.module.css'
import type { ExportHomeViewModel } from './ExportHomeViewModel'

export function BillExportPage({ viewModel }: { viewModel: ExportHomeViewModel }) {
  useObservable(viewModel)
  const button = useRef<HTMLDivElement>(null)
  const row = (title: string, date: Observable<Date>) => (
    <SettingsRow
      title={title}
      value={formatDate(date.value, 'yyyy年M月d日')}
      onTap={() => viewModel.pickDate(date)}
    />
  )
  return (
    <TitledPageScaffold
      title="账单导出"
      footer={
        <div ref={button}>
          <BottomButtonBar onTap={() => viewModel.exportAndShareBills(button.current)}>导出</BottomButtonBar>
        </div>
      }
    >
      <ShadowCard>
        {row('开始时间', viewModel.startDate)}
        {row('结束时间', viewModel.endDate)}
      </ShadowCard>
      <p className={`${styles.hint} regular13_999999`}>导出收入和支出，攒钱记录不在文件里。</p>
    </TitledPageScaffold>
  )
}
