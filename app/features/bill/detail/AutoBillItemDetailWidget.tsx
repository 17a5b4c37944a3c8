import type { BillFlowModel } from '../../../../shared/records/bill'
import picture from '../../../ui/icons/picture-marker.svg'
import { CategoryIcon } from '../../category/CategoryIcon'
import { readAppTypesConfig } from '../../category/categoryConfig'
import { BillAmount } from '../list/BillAmount'
import { subtitleOf, titleOf } from '../list/billRowTexts'
import styles from './AutoBillItemDetailWidget.module.css'

/** A bill that stands by itself, in large letters: in a chat, or when it was just recognised. */
export function AutoBillItemDetailWidget({ bill, onTap }: { bill: BillFlowModel; onTap(): void }) {
  return (
    <button type="button" className={styles.card} onClick={onTap}>
      <CategoryIcon bill={bill} config={readAppTypesConfig()} size={24} />
      <span className={styles.words}>
        <span className={styles.title}>
          <span>{titleOf(bill, 'AutoBillItemDetailWidget')}</span>
          {bill.images.length > 0 && <img src={picture} alt="有图片" width={16} height={16} />}
        </span>
        <span className={styles.subtitle}>{subtitleOf(bill, 'owner', 'AutoBillItemDetailWidget')}</span>
      </span>
      <BillAmount bill={bill} isLarge />
    </button>
  )
}
