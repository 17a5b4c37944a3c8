import { type BillFlowModel, flowTypeFromValue } from '../../../../shared/records/bill'
import { classes } from '../../../ui/classes'
import list from '../../../ui/icons/bill-list.svg'
import checkOff from '../../../ui/icons/checkbox-off.svg'
import checkOn from '../../../ui/icons/checkbox-on.svg'
import marker from '../../../ui/icons/picture-marker.svg'
import nothing from '../../../ui/pictures/empty-month.svg'
import { TapGuard } from '../../../ui/TapGuard'
import { useObservable } from '../../../ui/useObservable'
import { userService } from '../../account/UserService'
import { BillAmount } from '../../bill/list/BillAmount'
import { titleOf } from '../../bill/list/billRowTexts'
import { CategoryIcon } from '../../category/CategoryIcon'
import { useAppTypesConfig } from '../../category/categoryConfig'
import { runWhenMatched } from '../../match/openPartnerMatch'
import type { JournalCheckInVM } from './JournalCheckInVM'
import { JournalSectionHeader } from './JournalSectionHeader'
import styles from './LinkedBillsSection.module.css'
import { isAllSelected } from './linkedBills'

interface Props {
  viewModel: JournalCheckInVM
}

/** The day's bills, of which some may belong to the status. The partner's are those that do. */
export function LinkedBillsSection({ viewModel }: Props) {
  const note = useObservable(viewModel.note)
  const bills = note.flows ?? []
  const isAll = isAllSelected(note)
  return (
    <section className={styles.card} aria-label="关联流水">
      <JournalSectionHeader icon={list} title="关联流水">
        {viewModel.isOwn && bills.length > 0 && (
          <button
            type="button"
            className={classes(styles.all, 'regular13_666666')}
            aria-pressed={isAll}
            onClick={() => runWhenMatched(() => viewModel.toggleAllJournalBills())}
          >
            <img src={isAll ? checkOn : checkOff} alt="" width={16} height={16} />
            全选
          </button>
        )}
      </JournalSectionHeader>
      {bills.length === 0 && <NoBills viewModel={viewModel} />}
      {bills.map((bill) => (
        <JournalBillRow key={bill.id} bill={bill} viewModel={viewModel} />
      ))}
    </section>
  )
}

function NoBills({ viewModel }: Props) {
  return (
    <div className={styles.none}>
      <img src={nothing} alt="" height={96} />
      <p className="regular13_999999">
        {viewModel.isOwn ? '今天还没有流水哦，快去记一笔吧' : '对方没有关联流水哦'}
      </p>
      {viewModel.isOwn && (
        <TapGuard
          className={classes(styles.enter, 'medium14_E8BC1B')}
          onTap={() => runWhenMatched(() => viewModel.openBillEntryForJournal())}
        >
          去记账 &gt;
        </TapGuard>
      )}
    </div>
  )
}

function JournalBillRow({ bill, viewModel }: Props & { bill: BillFlowModel }) {
  const config = useAppTypesConfig()
  const isSelected = viewModel.note.value.flow_ids?.includes(bill.id) ?? false
  const type = flowTypeFromValue(bill.flow_type)
  const owner =
    bill.amount_user === null
      ? '我们共同'
      : (userService().profileForUserId(bill.amount_user)?.nickname ?? '')
  const icon = <CategoryIcon bill={bill} config={config} size={24} />
  return (
    <article className={styles.row}>
      {viewModel.isOwn && (
        <button
          type="button"
          className={styles.mark}
          aria-label={`关联 ${titleOf(bill)}`}
          aria-pressed={isSelected}
          onClick={() => runWhenMatched(() => viewModel.toggleJournalBill(bill))}
        >
          <img src={isSelected ? checkOn : checkOff} alt="" width={16} height={16} />
          {icon}
        </button>
      )}
      <TapGuard className={styles.bill} onTap={() => viewModel.openJournalBillDetail(bill)}>
        {!viewModel.isOwn && icon}
        <span className={styles.words}>
          <span className={styles.title}>
            <span className="medium15_333333">{titleOf(bill)}</span>
            {bill.images.length > 0 && <img src={marker} alt="有图片" width={16} height={16} />}
          </span>
          <span className={classes(styles.owner, 'regular13_999999')}>
            {owner} {type.label}
          </span>
        </span>
        <BillAmount bill={bill} />
      </TapGuard>
    </article>
  )
}
