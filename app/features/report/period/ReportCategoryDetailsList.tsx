import { useState } from 'react'
import { FlowType } from '../../../../shared/records/bill'
import type { FormBillEnum } from '../../../../shared/records/billChoices'
import { type AppTypesConfig, categoryImageByName } from '../../../../shared/records/category'
import { amountText } from '../../../core/amounts'
import { trackEvent } from '../../../core/analytics'
import { appRouter } from '../../../core/router'
import arrow from '../../../ui/icons/arrow-down-small.svg'
import { RoundedImage } from '../../../ui/pictures'
import { TapGuard } from '../../../ui/TapGuard'
import { useAppTypesConfig } from '../../category/categoryConfig'
import { runWhenMatched } from '../../match/openPartnerMatch'
import type { CategoryShareGroup, CategoryShareModel } from './categoryShares'
import styles from './ReportCategoryDetailsList.module.css'
import type { ReportPeriod } from './ReportFormHomeViewModel'

const firstShown = 4

interface Props {
  model: CategoryShareModel
  type: FlowType
  period: ReportPeriod
  scope: FormBillEnum
}

/** Each category, or savings plan, with its part of the whole. A category leads to its bills. */
export function ReportCategoryDetailsList({ model, type, period, scope }: Props) {
  const [isExpanded, setExpanded] = useState(false)
  const config = useAppTypesConfig()
  const { sortedGroups, totalAmount } = model
  const openCategory = (group: CategoryShareGroup) =>
    runWhenMatched(() => {
      if (type === FlowType.store) return
      trackEvent('report_sort_ck', { flow_type: type.label })
      trackEvent('report_ck', { ck_function_name: '类目详情' })
      return appRouter().push('/reportDetails', {
        icon: iconOf(group, type, config),
        typeName: group.groupName,
        calendarType: period.kind.label,
        selectedTime: period.start,
        billType: scope.label,
        flowType: type.label,
      })
    })
  return (
    <div className={styles.list}>
      {(isExpanded ? sortedGroups : sortedGroups.slice(0, firstShown)).map((group) => (
        <TapGuard key={group.groupName} className={styles.row} onTap={() => openCategory(group)}>
          <RoundedImage source={iconOf(group, type, config)} width={24} />
          <span className={styles.words}>
            <span className="regular13_333333">{group.groupName}</span>
            <span className="regular13_666666">
              <b className="figure">{amountText(group.groupAmount)}</b>
              {`（${group.billCount}笔）`}
            </span>
          </span>
          <span className={styles.bar}>
            <i
              style={{
                width: `${totalAmount > 0 ? (group.groupAmount / totalAmount) * 100 : 100}%`,
                background: group.groupColour,
              }}
            />
          </span>
        </TapGuard>
      ))}
      {sortedGroups.length > firstShown && (
        <button
          type="button"
          className={`${styles.toggle} regular13_999999`}
          aria-expanded={isExpanded}
          onClick={() => setExpanded(!isExpanded)}
        >
          {isExpanded ? '点击收起' : '点击展开'}
          <img src={arrow} alt="" width={10} height={8} />
        </button>
      )}
    </div>
  )
}

/** Names say little about pictures: each kind has its own "其他". */
function iconOf({ groupIcon, groupName }: CategoryShareGroup, type: FlowType, config: AppTypesConfig | null) {
  if (groupIcon || !config) return groupIcon
  return type === FlowType.store ? config.store_url : categoryImageByName(config, type, groupName)
}
