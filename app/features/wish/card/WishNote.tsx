import { amountText, formatAmountWithWan } from '../../../core/amounts'
import { classes } from '../../../ui/classes'
import heart from '../../../ui/emoji/2764.svg'
import { RoundedImage } from '../../../ui/pictures'
import complete from '../../../ui/pictures/plan-complete.svg'
import tape from '../../../ui/pictures/tape.svg'
import type { SavingsPlanForm } from '../../plan/SavingsPlanForm'
import styles from './WishNote.module.css'

const noRemark = '未来的某一天，我们一起去吧'
const shortRemark = 28
const longAmount = 10

/** A wish on a sheet of paper. */
export function WishNote({ wish }: { wish: SavingsPlanForm }) {
  return (
    <article className={styles.paper} aria-label={wish.title}>
      <div className={styles.cover}>
        <RoundedImage source={wish.cover} width={254} height={186} radius={8} />
      </div>
      {wish.completed && (
        <img src={complete} alt="已完成" width={83} height={83} className={styles.complete} />
      )}
      <div className={styles.text}>
        <h2 className={classes(styles.lined, styles.title)}>{wish.title}</h2>
        {wish.system && !wish.completed ? <Things wish={wish} /> : <Aim wish={wish} />}
      </div>
    </article>
  )
}

/** So many things that both do without. */
function Things({ wish: { wish_item, target, unit } }: { wish: SavingsPlanForm }) {
  return (
    <>
      <p className={classes(styles.lined, styles.row, styles.things)}>
        存入
        <span className={styles.thing}>
          <RoundedImage source={wish_item.url} width={54} fit="contain" />
          <img src={tape} alt="" width={34} height={14} />
        </span>
        <strong>x{Math.floor(target / Math.max(1, unit))}</strong>
      </p>
      <p className={classes(styles.lined, styles.sum)}>
        累积攒下小金库
        <strong>{formatAmountWithWan(target)}</strong>
      </p>
      <img src={heart} alt="" width={28} height={28} className={styles.heart} />
    </>
  )
}

/** What it shall cost, or did, with the person's own words. */
function Aim({ wish: { target, remark, completed } }: { wish: SavingsPlanForm }) {
  const amount = amountText(target)
  const text = remark || (completed ? '' : noRemark)
  const isStory = [...text].length >= shortRemark
  return (
    <>
      <p className={classes(styles.lined, styles.row, amount.length > longAmount && styles.long)}>
        {completed ? '花费了' : '目标存入'}
        <strong>{amount}</strong>
      </p>
      {text && (
        <div className={styles.remark}>
          <div className={classes(styles.words, isStory && styles.story)}>
            <p className={styles.lined}>{text}</p>
          </div>
          <img src={heart} alt="" width={24} height={24} />
        </div>
      )}
    </>
  )
}
