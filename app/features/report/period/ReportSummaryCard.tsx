import { type CSSProperties, type ReactNode, useState } from 'react'
import { FlowType } from '../../../../shared/records/bill'
import { CalenderType, FormBillEnum } from '../../../../shared/records/billChoices'
import { trackEvent } from '../../../core/analytics'
import { appRouter } from '../../../core/router'
import { ShadowCard } from '../../../ui/buttons'
import { classes } from '../../../ui/classes'
import { Emoji } from '../../../ui/Emoji'
import growDown from '../../../ui/icons/grow-down.svg'
import growNone from '../../../ui/icons/grow-none.svg'
import growUp from '../../../ui/icons/grow-up.svg'
import invite from '../../../ui/pictures/partner-invite.svg'
import { TapGuard } from '../../../ui/TapGuard'
import { userService } from '../../account/UserService'
import { pushRoute } from '../../home/navigation'
import { openPartnerMatch } from '../../match/openPartnerMatch'
import type { ReportFormHomeViewModel } from './ReportFormHomeViewModel'
import { ReportScopeTabs } from './ReportScopeTabs'
import { ReportSectionTitle } from './ReportSectionTitle'
import styles from './ReportSummaryCard.module.css'
import {
  changeText,
  formatCentsCompact,
  type ReportFigure,
  reportFigures,
  statisticsForScope,
} from './reportFigures'
import { useReportScope } from './useReportScope'

const pink = '#f5a3ab'
const salmon = '#f7b58b'

interface Props {
  viewModel: ReportFormHomeViewModel
  type: FlowType
}

/** Whose figures stand there, or that it takes a partner to have some. */
interface Body {
  scope: FormBillEnum
  needsPartner: boolean
}

const nameOf = ({ scope, needsPartner }: Body) => `${scope.name} ${needsPartner}`

/** What the period came to, for all or for one owner. */
export function ReportSummaryCard(props: Props) {
  const { viewModel, type } = props
  const [scope, choose] = useReportScope()
  const body = { scope, needsPartner: needsPartner(props, scope) }
  const [shown, setShown] = useState<{ body: Body; before?: Body }>({ body })
  if (nameOf(shown.body) !== nameOf(body)) setShown({ body, before: shown.body })
  return (
    <ShadowCard className={styles.card}>
      <ReportSectionTitle type={type} title={`本${viewModel.period.kind.label}${type.label}详细`}>
        <ReportScopeTabs type={type} chosen={scope} onChoose={choose} />
      </ReportSectionTitle>
      <div className={styles.bodies}>
        {shown.before && (
          <div
            key={nameOf(shown.before)}
            className={styles.leaving}
            inert
            onAnimationEnd={() => setShown({ body })}
          >
            <SummaryBody {...props} {...shown.before} />
          </div>
        )}
        <div key={nameOf(body)}>
          <SummaryBody {...props} {...body} />
        </div>
      </div>
    </ShadowCard>
  )
}

function figuresOf({ viewModel, type }: Props, scope: FormBillEnum) {
  const { kind, statistics } = viewModel.period
  return reportFigures(statisticsForScope(statistics, scope), kind, type)
}

const needsPartner = (props: Props, scope: FormBillEnum) =>
  (scope === FormBillEnum.ta || scope === FormBillEnum.together) &&
  figuresOf(props, scope).today.amount === 0 &&
  !userService().hasRealPartner()

function SummaryBody({ viewModel, type, scope, needsPartner }: Props & Body) {
  const { kind } = viewModel.period
  const figures = figuresOf({ viewModel, type }, scope)
  const { periodTotal, periodDailyAverage, monthlyAverage, today, remainingBudget } = figures
  const isEmpty = periodTotal.amount === 0
  const period = `本${kind.label}`
  return (
    <div className={styles.body}>
      {needsPartner ? (
        <PartnerPrompt />
      ) : kind === CalenderType.year ? (
        <>
          <dl className={styles.year}>
            <dt className="regular13_666666">{`${period}总${type.label}`}</dt>
            <dd>
              <strong className="dinproM28_333333">{formatCentsCompact(periodTotal.amount)}</strong>
              <ChangeBadge change={periodTotal.change} />
            </dd>
          </dl>
          <div className={styles.row}>
            <ReportStatTile
              badge="月"
              color={type.mainColor}
              label={`${period}月均${type.label}`}
              figure={monthlyAverage}
              hasChange
            />
            <ReportStatTile
              badge="日"
              color={pink}
              label={`${period}日均${type.label}`}
              figure={periodDailyAverage}
              hasChange
            />
          </div>
        </>
      ) : (
        <>
          <div className={styles.row}>
            <ReportStatTile
              badge={kind.label}
              color={type.mainColor}
              label={`${period}总${type.label}`}
              figure={periodTotal}
              hasChange
            />
            <ReportStatTile badge="日" color={pink} label={`今日总${type.label}`} figure={today} hasChange />
          </div>
          <div className={styles.row}>
            <ReportStatTile
              badge="均"
              color={salmon}
              label={`${period}日均${type.label}`}
              figure={{ ...periodDailyAverage, change: 0 }}
            />
            <RemainingBudgetTile
              remaining={remainingBudget}
              isPeriodEmpty={isEmpty}
              onSet={() => viewModel.setBudget(scope)}
            />
          </div>
        </>
      )}
      {!needsPartner && isEmpty && <EmptyHint type={type} />}
    </div>
  )
}

function Tile({
  badge,
  color,
  label,
  children,
}: {
  badge: string
  color: string
  label: string
  children: ReactNode
}) {
  return (
    <dl className={styles.tile}>
      <dt className="regular13_666666">
        <i className="medium11_FFFFFF" style={{ background: color }}>
          {badge}
        </i>
        {label}
      </dt>
      <dd>{children}</dd>
    </dl>
  )
}

interface StatTileProps {
  badge: string
  color: string
  label: string
  figure: ReportFigure
  /** Also one of 0. */
  hasChange?: boolean
}

function ReportStatTile({ figure, hasChange = false, ...tile }: StatTileProps) {
  return (
    <Tile {...tile}>
      <strong className="dinproM21_333333">{formatCentsCompact(figure.amount)}</strong>
      {(hasChange || figure.change !== 0) && <ChangeBadge change={figure.change} />}
    </Tile>
  )
}

function RemainingBudgetTile({
  remaining,
  isPeriodEmpty,
  onSet,
}: {
  /** None without a budget. */
  remaining: number | null
  isPeriodEmpty: boolean
  onSet(): unknown
}) {
  const amount = remaining === null ? '' : formatCentsCompact(remaining)
  return (
    <Tile badge="预" color="var(--text-off)" label="本月剩余预算">
      {amount === '' ? (
        <TapGuard
          className={classes(styles.link, isPeriodEmpty ? 'medium13_B4B4B4' : 'medium13_E8BC1B')}
          onTap={onSet}
        >
          {isPeriodEmpty ? '暂未设置预算' : '去设置预算 >'}
        </TapGuard>
      ) : (
        <strong
          className={classes(styles.remaining, 'dinproM21_333333')}
          style={{ '--letters': amount.length } as CSSProperties}
        >
          {amount}
        </strong>
      )}
    </Tile>
  )
}

function ChangeBadge({ change }: { change: number }) {
  const [icon, color] =
    change > 0
      ? [growUp, 'var(--alarm)']
      : change < 0
        ? [growDown, 'var(--kept)']
        : [growNone, 'var(--text-faint)']
  return (
    <span className={styles.change} style={{ color }}>
      <img src={icon} alt="" width={12} height={12} />
      {changeText(change)}
    </span>
  )
}

function EmptyHint({ type }: { type: FlowType }) {
  const isStore = type === FlowType.store
  const goOn = () => {
    trackEvent('report_ck', { ck_function_name: isStore ? '攒一笔' : '记一笔' })
    return isStore ? pushRoute('/home?tab=1') : appRouter().push('/bill')
  }
  return (
    <TapGuard className={styles.empty} onTap={goOn}>
      <span>{`暂无${type.label}数据`}</span>
      <strong>{isStore ? '去攒一笔 >' : '去记一笔 >'}</strong>
    </TapGuard>
  )
}

function PartnerPrompt() {
  const match = () => {
    trackEvent('report_ck', { ck_function_name: '匹配搭子' })
    return openPartnerMatch('报表页匹配搭子提示')
  }
  return (
    <div className={styles.prompt}>
      <img src={invite} alt="" width={107} height={80} />
      <p className="regular13_999999">
        <Emoji emoji="🔆" size={14} />
        邀请搭子
      </p>
      <p className="regular13_999999">
        <Emoji emoji="🖊️" size={14} />
        和Ta一起分析账单
      </p>
      <TapGuard className="medium14_333333" onTap={match}>
        去匹配搭子 &gt;
      </TapGuard>
    </div>
  )
}
