import type { ReactNode } from 'react'
import { PlanWay, type WishItemModel } from '../../../../shared/records/plan'
import { classes } from '../../../ui/classes'
import { DrawnCircle } from '../../../ui/drawings/DrawnCircle'
import { LoadStateView } from '../../../ui/LoadStatePageScaffold'
import { SlideUpInWidget } from '../../../ui/motion/SlideUpInWidget'
import { staggeredDelay } from '../../../ui/motion/staggeredDelay'
import { RoundedImage } from '../../../ui/pictures'
import { planWayOf } from '../SavingsPlanForm'
import { perPersonAmountText, planTotalText } from './planTexts'
import { wishWays } from './SaveWaySheet'
import type { StepProps } from './WishPlanViewModel'
import styles from './WishPlanWayStepView.module.css'

/** As many things as there is room for, each laid down a little askew. */
const angles = [3, -2, 2, -3, 1, -4]
const widestAmount = 190

/** How often the two save, and what each of them puts aside. */
export function WishPlanWayStepView({ viewModel }: StepProps) {
  return (
    <SlideUpInWidget>
      <SlideUpInWidget delay={staggeredDelay(1)} distance={50}>
        <section className={styles.ways} aria-label="存钱方式">
          <Heading>这次选择什么存钱方式呢？</Heading>
          <div>
            {wishWays.map((way) => (
              <WayTile key={way.name} way={way} viewModel={viewModel} />
            ))}
          </div>
        </section>
      </SlideUpInWidget>
      <SlideUpInWidget delay={1000} distance={50}>
        <section className={styles.items} aria-label="存入什么">
          <Heading>每人每次存入什么呢？</Heading>
          <ItemGrid viewModel={viewModel} />
        </section>
      </SlideUpInWidget>
      <SlideUpInWidget delay={1800} distance={50}>
        <section className={styles.total}>
          <Heading>
            两人共计存入金额：<strong className="figure">{planTotalText(viewModel.form.value)}</strong>
          </Heading>
        </section>
      </SlideUpInWidget>
    </SlideUpInWidget>
  )
}

const Heading = ({ children }: { children: ReactNode }) => <h2 className={styles.heading}>{children}</h2>

/** The choice shows once the whole page has come. */
function WayTile({ way, viewModel }: StepProps & { way: PlanWay }) {
  const shownWay = viewModel.nextWay.valueOrNull ?? planWayOf(viewModel.form.value)
  const isChosen = way === shownWay && viewModel.bottomVisible.value
  return (
    <button
      type="button"
      aria-pressed={way === shownWay}
      className={classes(styles.way, isChosen && styles.chosen)}
      onClick={() => viewModel.changePlanWay(way)}
    >
      {way.label}
      {isChosen && <DrawnCircle size={81} />}
    </button>
  )
}

function ItemGrid({ viewModel }: StepProps) {
  const { itemsState, currentPageItems } = viewModel
  if (itemsState.value !== 'done')
    return <LoadStateView hasFailed={itemsState.value === 'error'} retry={() => viewModel.loadItems()} />
  return (
    <div className={styles.grid}>
      {currentPageItems.slice(0, angles.length).map((item, slot) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: another thing is laid into the same place
        <div key={slot}>
          <ItemTile item={item} angle={angles[slot] ?? 0} viewModel={viewModel} />
        </div>
      ))}
    </div>
  )
}

function ItemTile({ item, angle, viewModel }: StepProps & { item: WishItemModel; angle: number }) {
  const form = viewModel.form.value
  const isChosen = item === viewModel.chosenItem
  const amount = perPersonAmountText(form)
  return (
    <>
      <button
        type="button"
        aria-pressed={isChosen}
        aria-label={item.name}
        className={classes(styles.item, isChosen && styles.chosen)}
        style={{ rotate: `${angle}deg` }}
        onClick={() => viewModel.selectSavingItem(item)}
      >
        <span>
          <SlideUpInWidget
            key={`${planWayOf(form).name}_${item.name}`}
            duration={200}
            distance={viewModel.bottomVisible.value ? 10 : 0}
            isLeaving={viewModel.nextWay.valueOrNull !== null}
          >
            <RoundedImage source={item.url} width={56} fit="contain" />
          </SlideUpInWidget>
        </span>
        {isChosen && <DrawnCircle size={98} />}
      </button>
      <p className={styles.amount} style={{ fontSize: Math.min(25, widestAmount / amount.length) }}>
        {isChosen && planWayOf(form) !== PlanWay.free && <SlideUpInWidget>{amount}</SlideUpInWidget>}
      </p>
    </>
  )
}
