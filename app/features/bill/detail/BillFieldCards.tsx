import type { ReactNode } from 'react'
import { formatDate, parseLocalDateTime } from '../../../../shared/dates'
import { type BillFlowModel, flowTypeFromValue, isAssetEntry } from '../../../../shared/records/bill'
import { amountText } from '../../../core/amounts'
import { ShadowCard } from '../../../ui/buttons'
import { RoundedImage } from '../../../ui/pictures'
import { flowCategoryIcon, readAppTypesConfig } from '../../category/categoryConfig'
import { signedAmount } from '../list/billRowTexts'
import styles from './BillFieldCards.module.css'

interface Props {
  bill: BillFlowModel
  onPhotoTap(index: number): void
}

export function BillFieldCards({ bill, onPhotoTap }: Props) {
  const type = flowTypeFromValue(bill.flow_type)
  return (
    <>
      <ShadowCard className={styles.card}>
        <Field label="类别" picture={flowCategoryIcon(bill, readAppTypesConfig())}>
          {type.label}-{bill.amount_type}
        </Field>
        <Field label="金额">
          <span className="figure">{isAssetEntry(bill) ? signedAmount(bill) : amountText(bill.amount)}</span>
        </Field>
        <Field label="关联账户">{bill.asset_name || '无'}</Field>
      </ShadowCard>
      <ShadowCard className={styles.card}>
        <Field label="日期">{dateText(bill.flow_time, 'yyyy年MM月dd日 HH时mm分')}</Field>
      </ShadowCard>
      <ShadowCard className={styles.card}>
        <div className={styles.underlined}>
          <Field label="备注">{bill.remark || '无'}</Field>
        </div>
        {bill.images.length > 0 && (
          <Field label="照片">
            <span className={styles.photos}>
              {bill.images.map((image, index) => (
                <button
                  // biome-ignore lint/suspicious/noArrayIndexKey: the same photo may stand there twice
                  key={index}
                  type="button"
                  aria-label={`照片 ${index + 1}`}
                  onClick={() => onPhotoTap(index)}
                  data-photo-tag={`image_${index}`}
                >
                  <RoundedImage source={image} width={76} radius={8} />
                </button>
              ))}
            </span>
          </Field>
        )}
      </ShadowCard>
    </>
  )
}

/** A deposit into a savings plan. */
export function SavingRecordCard({ bill }: { bill: BillFlowModel }) {
  const config = readAppTypesConfig()
  return (
    <ShadowCard className={styles.card}>
      <Field label="攒钱计划" picture={flowCategoryIcon(bill, config) || config?.store_url}>
        {bill.plan_name}
      </Field>
      <Field label="攒钱金额">
        <span className="figure">{amountText(bill.amount)}</span>
      </Field>
      <Field label="日期">{dateText(bill.datetime, 'yyyy年MM月dd日')}</Field>
    </ShadowCard>
  )
}

/** Now, when the bill has no time that can be read. */
const dateText = (text: string, pattern: string) =>
  formatDate(parseLocalDateTime(text) ?? new Date(), pattern)

function Field({
  label,
  picture,
  children,
}: {
  label: string
  picture?: string | undefined
  children: ReactNode
}) {
  return (
    <div className={styles.field}>
      <span className="medium14_333333">{label}</span>
      <span className={styles.value}>{children}</span>
      {picture && <RoundedImage source={picture} width={24} />}
    </div>
  )
}
