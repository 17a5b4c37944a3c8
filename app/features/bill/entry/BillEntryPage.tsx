import { BillBelongType } from '../../../../shared/records/bill'
import { commonStore } from '../../../core/stores'
import { RoundBackButton } from '../../../ui/buttons'
import { classes } from '../../../ui/classes'
import calendar from '../../../ui/icons/calendar-small.svg'
import { AmountKeypad } from '../../../ui/keypad/AmountKeypad'
import { useObservable } from '../../../ui/useObservable'
import { BillIconsDialog } from '../../category/BillIconsDialog'
import { ImageRemarkEntry } from '../imageRemark/ImageRemarkEntry'
import { type BillEditVM, remarkHint } from './BillEditVM'
import styles from './BillEntryPage.module.css'

export function BillEntryPage({ viewModel }: { viewModel: BillEditVM }) {
  const request = useObservable(viewModel.request)
  const belongType = useObservable(viewModel.belongType)
  const amountText = useObservable(viewModel.amountText)
  const isRemarkDark = useObservable(viewModel.isRemarkConfirmed)
  return (
    <main className={styles.page} aria-label="记一笔">
      <div className={styles.back}>
        <RoundBackButton />
      </div>
      <div className={styles.categories}>
        <BillIconsDialog
          config={useObservable(viewModel.config)}
          tabIndex={viewModel.tabIndex}
          selectedCategoryId={request.amount_type_id ?? 0}
          onSelect={(tab, category) => viewModel.pickCategory(tab, category)}
        />
      </div>
      <section className={styles.panel}>
        <div className={styles.chips}>
          <button
            type="button"
            className={classes(styles.chip, styles.chosen)}
            onClick={() => viewModel.pickTime()}
          >
            <img src={calendar} alt="" width={16} height={16} />
            {request.flow_time?.slice(0, 16) || '今天'}
          </button>
          {BillBelongType.members.map((type) => (
            <button
              key={type.name}
              type="button"
              aria-pressed={type === belongType}
              className={classes(styles.chip, type === belongType && styles.chosen)}
              onClick={() => viewModel.pickBelongType(type)}
            >
              {type.label}
            </button>
          ))}
        </div>
        <div className={styles.line}>
          <ImageRemarkEntry
            images={request.images}
            onImagesChanged={(images) => viewModel.changeImages(images)}
          />
          <button
            type="button"
            aria-label="备注"
            className={classes(styles.remark, isRemarkDark ? 'regular15_333333' : 'regular15_999999')}
            onClick={() => viewModel.editRemark()}
          >
            {request.remark || remarkHint}
          </button>
          <output className="dinproM21_333333" aria-label="金额">
            {commonStore().currencySymbol}
            {amountText || '0.00'}
          </output>
        </div>
        <AmountKeypad
          functionKey={viewModel.functionKey}
          onKey={(key) => viewModel.pressKey(key)}
          onDeleteHold={() => viewModel.clearAmountText()}
        />
      </section>
    </main>
  )
}
