import { useState } from 'react'
import { formatDate, minutePattern } from '../../../shared/dates'
import { BillFlowModel } from '../../../shared/records/bill'
import { ShadowCard } from '../../ui/buttons'
import { showToast } from '../../ui/toast'
import { userService } from '../account/UserService'
import { AutoBillItemDetailWidget } from '../bill/detail/AutoBillItemDetailWidget'
import { BillFlowRow } from '../bill/list/BillFlowRow'
import type { SubtitleMode } from '../bill/list/billRowTexts'
import { readAppTypesConfig } from '../category/categoryConfig'
import { Sample } from './Sample'
import { ChoiceSetting, SwitchSetting, TextSetting } from './settings'

const subtitles: SubtitleMode[] = ['owner', 'dayAndOwner', 'time']

function aBill(): BillFlowModel {
  const time = formatDate(new Date(), minutePattern)
  return BillFlowModel.fromJson({
    amount: 1250,
    amount_type: '餐饮',
    amount_type_id: 1,
    amount_user: userService().currentUserId(),
    flow_type: 'expense',
    remark: '早饭',
    datetime: time.slice(0, 10),
    flow_time: time,
    images: [''],
  })
}

/** The forms of a bill that lists of recognised and imported bills show. */
export function BillSamples() {
  const [bill, setBill] = useState(aBill)
  const [subtitle, setSubtitle] = useState<SubtitleMode>('owner')
  const [isSelectable, setSelectable] = useState(true)
  const [isSelected, setSelected] = useState(true)
  return (
    <>
      <Sample name="BillFlowRow" about="点击选中，右侧可以编辑，向左滑动可以删除">
        <ShadowCard>
          <BillFlowRow
            bill={bill}
            config={readAppTypesConfig()}
            isLast
            subtitle={subtitle}
            selection={isSelectable ? { isSelected, onChange: setSelected } : undefined}
            onEdited={({ date: _, id: __, ...edited }) =>
              setBill(BillFlowModel.fromJson({ ...BillFlowModel.toJson(bill), ...edited }))
            }
            onDelete={() => showToast('删除')}
          />
        </ShadowCard>
        <TextSetting label="备注" value={bill.remark} onChange={(remark) => setBill({ ...bill, remark })} />
        <ChoiceSetting label="副标题" value={subtitle} onChange={setSubtitle} options={subtitles} />
        <SwitchSetting label="可以选择" value={isSelectable} onChange={setSelectable} />
      </Sample>
      <Sample name="AutoBillItemDetailWidget">
        <ShadowCard>
          <AutoBillItemDetailWidget bill={bill} onTap={() => showToast('打开')} />
        </ShadowCard>
      </Sample>
    </>
  )
}
