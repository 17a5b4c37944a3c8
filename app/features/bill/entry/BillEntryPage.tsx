import { lazy, Suspense } from 'react'
import { BillBelongType, type BillFlowRequest } from '../../../../shared/records/bill'
import { commonStore } from '../../../core/stores'
import { RoundBackButton } from '../../../ui/buttons'
import { ChildRectReporter } from '../../../ui/ChildRectReporter'
import { classes } from '../../../ui/classes'
import calendar from '../../../ui/icons/calendar-small.svg'
import settings from '../../../ui/icons/settings.svg'
import { AmountKeypad } from '../../../ui/keypad/AmountKeypad'
import { RoundedImage } from '../../../ui/pictures'
import { rollSideways } from '../../../ui/rollSideways'
import { scaledTabBarHeight } from '../../../ui/screen'
import { remarkHint } from '../../../ui/sheets/NoteBubble'
import { TapGuard } from '../../../ui/TapGuard'
import { useObservable } from '../../../ui/useObservable'
import { BillIconsDialog } from '../../category/BillIconsDialog'
import { ImageRemarkEntry } from '../imageRemark/ImageRemarkEntry'
import type { BillEditVM } from './BillEditVM'
import styles from './BillEntryPage.module.css'

/** Few bills are spoken of. Without its code the page stands all the same. */
const BillGuideOverlays = lazy(() =>
  import('./BillGuideOverlays').then(
    ({ BillGuideOverlays }) => ({ default: BillGuideOverlays }),
    () => ({ default: () => null }),
  ),
)

export function BillEntryPage({ viewModel }: { viewModel: BillEditVM }) {
  const request = useObservable(viewModel.request)
  const belongType = useObservable(viewModel.belongType)
  const amountText = useObservable(viewModel.amountText)
  const isRemarkDark = useObservable(viewModel.isRemarkConfirmed)
  const { guides } = viewModel
  const { firstTaskTarget, feedbackTarget } = guides
  const firstTaskPanel = useObservable(firstTaskTarget)
  const isFirstTask = useObservable(guides.showFirstTaskGuide)
  const feedbackPanel = useObservable(feedbackTarget)
  const feedbackText = useObservable(guides.feedbackText)
  const speaker = isFirstTask ? firstTaskTarget : feedbackText ? feedbackTarget : null
  return (
    <main className={styles.page} aria-label="记一笔">
      <div className={styles.back} style={{ top: scaledTabBarHeight() }}>
        <RoundBackButton onTap={() => viewModel.leave()} />
      </div>
      <div className={styles.categories}>
        <BillIconsDialog
          tabIndex={viewModel.tabIndex}
          selectedCategoryId={request.amount_type_id ?? 0}
          onSelect={(tab, category) => viewModel.pickCategory(tab, category)}
        >
          <TapGuard
            className={styles.settings}
            aria-label="类目设置"
            onTap={() => viewModel.openCategorySettings()}
          >
            <img src={settings} alt="" width={24} height={24} />
          </TapGuard>
        </BillIconsDialog>
      </div>
      <ChildRectReporter onRect={speaker?.isArmed ? speaker.acceptTargetRect : undefined}>
        <section className={classes(styles.panel, speaker === feedbackTarget && styles.still)}>
          <div className={styles.top}>
            <div className={styles.chips} onWheel={rollSideways}>
              <button
                type="button"
                className={classes(styles.chip, styles.chosen)}
                onClick={() => viewModel.pickTime()}
              >
                <img src={calendar} alt="" width={16} height={16} />
                {viewModel.timeText || '今天'}
              </button>
              {BillBelongType.members.map((type) => (
                <BelongTypeChip
                  key={type.name}
                  label={type.label}
                  selected={type === belongType}
                  onTap={() => viewModel.pickBelongType(type)}
                />
              ))}
            </div>
            <AssetButton request={request} onTap={() => viewModel.pickAssetAccount()} />
          </div>
          <div className={styles.line}>
            <ImageRemarkEntry
              images={request.images}
              onImagesChanged={(images) => viewModel.changeImages(images)}
            />
            <button
              type="button"
              className={classes(styles.remark, isRemarkDark ? 'regular15_333333' : 'regular15_999999')}
              onClick={() => viewModel.editRemark()}
            >
              <span className="unseen">备注 </span>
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
      </ChildRectReporter>
      {(firstTaskPanel || feedbackPanel) && (
        <Suspense>
          <BillGuideOverlays guides={guides} />
        </Suspense>
      )}
    </main>
  )
}

interface ChipProps {
  label: string
  selected: boolean
  onTap(): void
}

/** Whose bill it may be. */
function BelongTypeChip({ label, selected, onTap }: ChipProps) {
  return (
    <button
      ref={selected ? showWhole : undefined}
      type="button"
      aria-pressed={selected}
      className={classes(styles.chip, selected && styles.chosen)}
      onClick={onTap}
    >
      {label}
    </button>
  )
}

/** The account that the bill is booked on. */
function AssetButton({ request, onTap }: { request: BillFlowRequest; onTap(): void }) {
  const { asset_name, asset_icon } = request
  const empty = <span className={styles.wallet} />
  return (
    <TapGuard
      className={classes(styles.asset, asset_name && styles.chosen)}
      aria-label={`资产账户 ${asset_name || '未关联'}`}
      onTap={onTap}
    >
      {asset_icon ? <RoundedImage source={asset_icon} width={24} placeholder={empty} /> : empty}
    </TapGuard>
  )
}

/** Not all of them fit beside a long date: the one that is chosen has to show. */
function showWhole(chip: HTMLElement | null) {
  const row = chip?.parentElement
  if (!row) return
  const left = chip.offsetLeft - row.offsetLeft
  row.scrollLeft = Math.min(left, Math.max(row.scrollLeft, left + chip.offsetWidth - row.clientWidth))
}
