import type { ReactNode } from 'react'
import { PlanWay } from '../../../../shared/records/plan'
import { classes } from '../../../ui/classes'
import { DashedLinePainter } from '../../../ui/drawings/lines'
import down from '../../../ui/icons/arrow-down-small.svg'
import previous from '../../../ui/icons/arrow-left-gold.svg'
import next from '../../../ui/icons/arrow-right-gold.svg'
import edit from '../../../ui/icons/edit.svg'
import { RoundedImage } from '../../../ui/pictures'
import clip from '../../../ui/pictures/paper-clip.svg'
import tape from '../../../ui/pictures/tape.svg'
import { TapGuard } from '../../../ui/TapGuard'
import { planWayOf, type SavingsPlanForm } from '../SavingsPlanForm'
import styles from './PlanBook.module.css'
import type { PlanFormViewModel } from './PlanFormViewModel'
import {
  initiatorNickname,
  partnerNickname,
  perPersonAmountText,
  planEndDateText,
  planStartDateText,
  planTotalText,
} from './planTexts'

interface Props {
  form: SavingsPlanForm
  /** Lets everything be changed in its place. Without it the book can only be read. */
  editor?: PlanFormViewModel
  /** What the two have put under their names. */
  initiatorSignature?: ReactNode
  partnerSignature?: ReactNode
}

/** What the two have in mind, in a few sentences on paper. */
export function PlanBook({ form, editor, initiatorSignature, partnerSignature }: Props) {
  const change = (run: (editor: PlanFormViewModel) => unknown) => editor && (() => run(editor))
  const way = planWayOf(form)
  const isFree = way === PlanWay.free
  return (
    <div className={classes(styles.text, !editor && styles.signed)}>
      <img src={clip} alt="" width={26} height={54} className={styles.clip} />
      <Line className={styles.title}>
        <Change label="计划名称" onTap={change((editor) => editor.editPlanTitle())}>
          {form.title}
        </Change>
      </Line>
      <Line>
        每人
        <Pill label="存钱方式" color="#fdf2c7" icon={down} onTap={change((editor) => editor.choosePlanWay())}>
          {way.shortLabel}
        </Pill>
        存入
        <Pill
          label="每人金额"
          color="#ddf2d6"
          onTap={isFree ? undefined : change((editor) => editor.editPerPersonAmount())}
        >
          <span className={isFree ? undefined : 'figure'}>{perPersonAmountText(form)}</span>
        </Pill>
      </Line>
      <Line className={styles.item}>
        的{editor && <Arrow label="上一个" icon={previous} onTap={() => editor.cycleSavingItem(-1)} />}
        <SavingItem form={form} />
        {editor && <Arrow label="下一个" icon={next} onTap={() => editor.cycleSavingItem(1)} />}
      </Line>
      <Line>
        <Pill
          label="开始日期"
          color="#ddeefc"
          icon={down}
          onTap={change((editor) => editor.pickPlanStartDate())}
        >
          {planStartDateText(form)}
        </Pill>
        {editor ? '存到' : '存入'}
        <Pill
          label="结束日期"
          color="#ddeefc"
          icon={down}
          onTap={change((editor) => editor.pickPlanEndDate())}
        >
          {planEndDateText(form)}
        </Pill>
      </Line>
      <Line className={styles.total}>
        累积存入
        <Change label="总金额" onTap={change((editor) => editor.editPlanTotal())}>
          <strong className="figure">{planTotalText(form)}</strong>
        </Change>
      </Line>
      <Line className={styles.greeting}>开启{form.title}的美妙之旅~</Line>
      <div className={styles.cover}>
        <RoundedImage source={form.cover} width={editor ? 237 : 238} height={editor ? 131 : 129} radius={8} />
        {editor && (
          <TapGuard className={styles.chip} onTap={() => editor.changePlanCover()}>
            更换图片
          </TapGuard>
        )}
      </div>
      <div className={styles.people}>
        <Person part="发起人" name={initiatorNickname(form)} signature={initiatorSignature} />
        <Person part="合伙人" name={partnerNickname(form)} signature={partnerSignature} />
      </div>
    </div>
  )
}

function Line({ className, children }: { className?: string | undefined; children: ReactNode }) {
  return (
    <div className={classes(styles.line, className)}>
      <div>{children}</div>
      <DashedLinePainter dash={5} />
    </div>
  )
}

interface ChangeProps {
  /** What is changed. */
  label: string
  onTap: (() => unknown) | undefined
  icon?: string
  className?: string | undefined
  color?: string
  children: ReactNode
}

/** A word of the book, with a pen behind it as long as it may be changed. */
function Change({ label, onTap, icon = edit, className, color, children }: ChangeProps) {
  const style = { background: color }
  if (!onTap)
    return (
      <span className={className} style={style}>
        {children}
      </span>
    )
  return (
    <TapGuard className={className} style={style} aria-description={`修改${label}`} onTap={onTap}>
      {children}
      <img src={icon} alt="" height={icon === edit ? 20 : 8} />
    </TapGuard>
  )
}

const Pill = (props: ChangeProps) => <Change {...props} className={styles.pill} />

function Arrow({ label, icon, onTap }: { label: string; icon: string; onTap(): void }) {
  return (
    <button type="button" className={styles.arrow} aria-label={label} onClick={onTap}>
      <img src={icon} alt="" width={12} height={18} />
    </button>
  )
}

/** Taped onto the page. */
function SavingItem({ form: { wish_item } }: { form: SavingsPlanForm }) {
  return (
    <div className={styles.thing} role="img" aria-label={wish_item.name}>
      <div>
        <RoundedImage source={wish_item.url} width={45} fit="contain" />
      </div>
      <img src={tape} alt="" width={34} height={14} />
    </div>
  )
}

function Person({ part, name, signature }: { part: string; name: string; signature: ReactNode }) {
  return (
    <div>
      <p className="regular13_999999">{part}</p>
      <Line className={styles.name}>{name}</Line>
      {signature}
    </div>
  )
}
