import type { ReactNode } from 'react'
import { DashedLinePainter } from '../../../ui/drawings/lines'
import edit from '../../../ui/icons/edit.svg'
import { type ShakeAnimationController, ShakeWrapper } from '../../../ui/motion/ShakeWrapper'
import { SlideUpInWidget } from '../../../ui/motion/SlideUpInWidget'
import { staggeredDelay } from '../../../ui/motion/staggeredDelay'
import { RoundedImage } from '../../../ui/pictures'
import { TapGuard } from '../../../ui/TapGuard'
import { planEndDateText, planStartDateLabel, planTotalText } from './planTexts'
import styles from './WishBasicStepView.module.css'
import type { BasicField, StepProps } from './WishPlanViewModel'

/** Leaves room for the words around it. */
const widestName = 184

/** The plan as a few sentences that are still to be completed. */
export function WishBasicStepView({ viewModel }: StepProps) {
  const form = viewModel.form.value
  const { cover, start_time, end_time, target, title } = form
  const missing = viewModel.missing.value
  const lineOf = (field: BasicField) => ({
    shake: viewModel.shakes[field],
    wasMissing: missing.includes(field),
  })
  return (
    <>
      <TapGuard className={styles.cover} aria-label="更换图片" onTap={() => viewModel.changePlanCover()}>
        <SlideUpInWidget delay={staggeredDelay(1)} distance={20}>
          <div className={styles.picture}>
            <RoundedImage source={cover} width={319} height={202} radius={12} />
          </div>
        </SlideUpInWidget>
        <div className={styles.chip}>
          <SlideUpInWidget delay={staggeredDelay(2)}>
            <span>更换图片</span>
          </SlideUpInWidget>
        </div>
      </TapGuard>
      <FillInRow
        {...lineOf('start_time')}
        delay={staggeredDelay(3)}
        value={start_time && <Figure>{planStartDateLabel(form)}</Figure>}
        valueFirst
        label={start_time ? '开始存' : '什么时候开始存钱计划呢？'}
        onTap={() => viewModel.pickPlanStartDate()}
      />
      <FillInRow
        {...lineOf('end_time')}
        delay={2000}
        value={end_time && <Figure>{planEndDateText(form)}</Figure>}
        label={end_time ? '存到 ' : '存到什么时候呢？'}
        onTap={() => viewModel.pickPlanEndDate()}
      />
      <FillInRow
        {...lineOf('target')}
        delay={2800}
        value={target > 0 && <Figure>{planTotalText(form)}</Figure>}
        label={target > 0 ? '累计存入 ' : '累计存入多少钱呢？'}
        onTap={() => viewModel.editPlanTotal()}
      />
      <FillInRow
        {...lineOf('title')}
        delay={3600}
        value={title && <span style={{ fontSize: Math.min(23, widestName / title.length) }}>{title}</span>}
        label={title ? '开启 ' : '为两人的美妙之旅取个名字吧'}
        suffix={title && '的美妙之旅'}
        onTap={() => viewModel.editPlanTitle()}
      />
    </>
  )
}

const Figure = ({ children }: { children: string }) => <span className="figure">{children}</span>

interface FillInRowProps {
  /** ms */
  delay: number
  label: string
  value: ReactNode
  valueFirst?: boolean
  suffix?: string
  shake: ShakeAnimationController
  wasMissing: boolean
  onTap(): unknown
}

/** A line of the form; it stays red until it has been filled in. */
function FillInRow(props: FillInRowProps) {
  const { delay, label, value, valueFirst, suffix, shake, wasMissing, onTap } = props
  const isMissing = wasMissing && !value
  return (
    <div className={styles.row}>
      <SlideUpInWidget delay={delay}>
        <ShakeWrapper controller={shake}>
          <div className={styles.line}>
            <TapGuard onTap={onTap}>
              {!valueFirst && label}
              {value && <strong>{value}</strong>}
              {valueFirst && label}
              <img src={edit} alt="" width={20} height={20} />
            </TapGuard>
            {suffix}
          </div>
          <DashedLinePainter dash={5} color={isMissing ? '#e26955' : '#b4b4b4'} />
        </ShakeWrapper>
      </SlideUpInWidget>
    </div>
  )
}
