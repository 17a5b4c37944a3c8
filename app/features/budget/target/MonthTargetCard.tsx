import type { CSSProperties } from 'react'
import { amountText } from '../../../core/amounts'
import { ShadowCard } from '../../../ui/buttons'
import { SegmentedRingPainter } from '../../../ui/drawings/SegmentedRingPainter'
import { TapGuard } from '../../../ui/TapGuard'
import { RoundedTabIndicator, TabBar } from '../../../ui/tabs'
import { userService } from '../../account/UserService'
import { runWhenMatched } from '../../match/openPartnerMatch'
import { usageRatio } from '../budgetFigures'
import type { MonthOverviewViewModel, TargetFigures } from './MonthOverviewViewModel'
import styles from './MonthTargetCard.module.css'
import { type PlannedType, plannedTypes, targetPercentText } from './planTargets'

const looks = {
  expense: {
    ring: '#8fc9f6',
    percent: 'var(--expense)',
    target: '预算',
    title: '支出预算',
    add: '设置预算>',
  },
  income: { ring: '#ffa0a8', percent: 'var(--income)', target: '计划', title: '本月计划', add: '设置预算>' },
  store: { ring: '#fbde73', percent: 'var(--gold)', target: '计划', title: '存钱计划', add: '添加计划>' },
}

type Look = (typeof looks)[PlannedType['value']]

const tabOf = ({ label }: { label: string }) => `本月${label}`

export function MonthTargetCard({ viewModel }: { viewModel: MonthOverviewViewModel }) {
  const flowType = viewModel.flowType.value
  const { figures, planned } = viewModel
  const hasTarget = figures !== null && figures.target > 0
  const look = looks[planned?.value ?? 'expense']
  return (
    <ShadowCard className={styles.card}>
      <div className={styles.tabs}>
        <TabBar
          tabs={plannedTypes.map(tabOf)}
          chosen={tabOf(flowType)}
          onChoose={(tab) => {
            const chosen = plannedTypes.find((type) => tabOf(type) === tab)
            if (chosen) viewModel.selectMonthOverviewType(chosen)
          }}
          indicator={<RoundedTabIndicator height={4} />}
        />
      </div>
      <div className={styles.summary}>
        <dl>
          <Figure label={tabOf(flowType)} cents={figures?.total} />
          {hasTarget && <Figure label={`${viewModel.targetOwner}${look.target}`} cents={figures.target} />}
        </dl>
        <TapGuard
          className={styles.ring}
          disabled={!planned || !figures || (hasTarget && userService().isMatched())}
          onTap={() => runWhenMatched(() => viewModel.openMonthTargetSetter())}
        >
          <SegmentedRingPainter
            size={96}
            strokeWidth={8}
            segments={[
              { share: figures ? usageRatio(figures.counted, figures.target) : 0, color: look.ring },
            ]}
          />
          {planned && figures && <RingText figures={figures} look={look} />}
        </TapGuard>
        <dl>
          <Figure label={`日均${flowType.label}`} cents={figures?.dailyTotal} />
          {hasTarget && <Figure label={`日均${look.target}`} cents={figures.dailyTarget} />}
        </dl>
      </div>
    </ShadowCard>
  )
}

/** A long one is written smaller. */
const lettersOf = (text: string) => ({ '--letters': text.length }) as CSSProperties

function Figure({ label, cents }: { label: string; cents: number | undefined }) {
  const amount = cents === undefined ? '—' : amountText(cents)
  return (
    <div>
      <dt className="regular13_999999">{label}</dt>
      <dd className="dinproM15_333333" style={lettersOf(amount)}>
        {amount}
      </dd>
    </div>
  )
}

function RingText({ figures, look }: { figures: TargetFigures; look: Look }) {
  if (figures.target === 0) {
    return (
      <>
        <span className="regular13_999999">本月{look.target}</span>
        <span className={styles.add}>{look.add}</span>
      </>
    )
  }
  const percent = targetPercentText(figures)
  return (
    <>
      <span className="regular13_999999">{look.title}</span>
      <span className={styles.percent} style={{ ...lettersOf(percent), color: look.percent }}>
        {percent}
        <small>%</small>
      </span>
    </>
  )
}
