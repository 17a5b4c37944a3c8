import { useState } from 'react'
import { addDays, formatDate } from '../../../shared/dates'
import { BelongType, DailyFlowGroupModel, FlowType } from '../../../shared/records/bill'
import { showToast } from '../../ui/toast'
import { DailyFlowListView } from '../bill/list/DailyFlowListView'
import { DayBillsHeader, DayTotalBadges } from '../bill/list/DayFlowHeader'
import { CalendarGridView } from '../bill/month/CalendarGridView'
import { Sample } from './Sample'
import styles from './Sample.module.css'
import { ChoiceSetting, SwitchSetting } from './settings'

const today = formatDate(new Date())

const aBill = (id: number, amount_type: string, amount: number, flow_type = 'expense') => ({
  id,
  amount,
  amount_type,
  flow_type,
  datetime: today,
})
const days = [
  { date: today, expense: 4850, list: [aBill(1, '餐饮', 1250), aBill(2, '水果', 3600)] },
  { date: addDays(today, -1), income: 880000, list: [aBill(3, '工资', 880000, 'income')] },
  { date: addDays(today, -2) },
].map(DailyFlowGroupModel.fromJson)

const amounts = new Map(
  Array.from({ length: 400 }, (_, index) => [addDays(today, index - 370), ((index * 37) % 50) * 1000]),
)
const flowTypes: readonly string[] = FlowType.members.map(({ value }) => value)

/** Bills by day, in a list and in a calendar. */
export function DaySamples() {
  return (
    <>
      <ListSample />
      <Sample name="DayBillsHeader">
        {days.map((day) => (
          <DayBillsHeader key={day.date} day={day} />
        ))}
      </Sample>
      <CalendarSample />
    </>
  )
}

function ListSample() {
  const [hasFrame, setFrame] = useState(true)
  const [hasTotals, setTotals] = useState(true)
  const [hasMore, setMore] = useState(false)
  const [canSelect, setSelect] = useState(false)
  const [canEdit, setEdit] = useState(false)
  const [canOpen, setOpen] = useState(true)
  const [selected, setSelected] = useState<readonly number[]>([1, 2, 3])
  return (
    <Sample name="DailyFlowListView">
      <div className={styles.list}>
        <DailyFlowListView
          days={days}
          source="示例"
          gapBelow
          header={hasFrame && <p className="regular13_999999">上方内容</p>}
          footer={hasFrame && <p className="regular13_999999">下方内容</p>}
          dayHeaderTrailing={(day) =>
            hasTotals && <DayTotalBadges day={day} kinds={[FlowType.expense, FlowType.income]} />
          }
          onLoadMore={hasMore ? () => showToast('加载更多') : undefined}
          rowTapEnabled={canOpen}
          selection={
            canSelect
              ? {
                  isSelected: ({ id }) => selected.includes(id),
                  onChange: ({ id }, isSelected) =>
                    setSelected(isSelected ? [...selected, id] : selected.filter((other) => other !== id)),
                }
              : undefined
          }
          onBillEdited={canEdit ? ({ remark }) => showToast(`已编辑 ${remark}`) : undefined}
        />
      </div>
      <SwitchSetting label="上下内容" value={hasFrame} onChange={setFrame} />
      <SwitchSetting label="当天合计" value={hasTotals} onChange={setTotals} />
      <SwitchSetting label="加载更多" value={hasMore} onChange={setMore} />
      <SwitchSetting label="可以打开" value={canOpen} onChange={setOpen} />
      <SwitchSetting label="可以选择" value={canSelect} onChange={setSelect} />
      <SwitchSetting label="可以编辑" value={canEdit} onChange={setEdit} />
    </Sample>
  )
}

function CalendarSample() {
  const [period, setPeriod] = useState<'week' | 'month' | 'year'>('year')
  const [flowType, setFlowType] = useState<string>('expense')
  const [selected, setSelected] = useState(today)
  return (
    <Sample name="CalendarGridView">
      <CalendarGridView
        period={period}
        anchor={period === 'month' ? `${today.slice(0, 8)}01` : today}
        selected={selected}
        flowType={FlowType.members.find(({ value }) => value === flowType) ?? FlowType.expense}
        scope={BelongType.all}
        amounts={amounts}
        onSelect={setSelected}
      />
      <ChoiceSetting label="周期" value={period} onChange={setPeriod} options={['week', 'month', 'year']} />
      <ChoiceSetting label="类型" value={flowType} onChange={setFlowType} options={flowTypes} />
    </Sample>
  )
}
