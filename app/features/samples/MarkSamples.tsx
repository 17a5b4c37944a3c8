import { useRef, useState } from 'react'
import { BottomButtonBar, RoundBackButton } from '../../ui/buttons'
import { ChildRectReporter } from '../../ui/ChildRectReporter'
import { type DragSortController, DragSortGrid } from '../../ui/DragSortGrid'
import { FitHeightBox } from '../../ui/FitHeightBox'
import comment from '../../ui/icons/comment.svg'
import {
  EmptyStateCard,
  KeywordHighlightText,
  OutlinedText,
  RoundProgressBar,
  ShareChannelButton,
  ThinDivider,
  ValueLabelChip,
} from '../../ui/marks'
import { EmptyStateView } from '../../ui/PictureNotice'
import { NetworkImage, ProfileAvatar } from '../../ui/pictures'
import flag from '../../ui/pictures/flag-cny.svg'
import { DragHandle, moved, ReorderList } from '../../ui/ReorderList'
import { SettingSwitchRow, SettingsRow } from '../../ui/rows'
import type { Rect } from '../../ui/screen'
import { ToggleSwitch } from '../../ui/ToggleSwitch'
import { KeepAliveWrapper, TabBar, TabHighlightBar } from '../../ui/tabs'
import { showToast } from '../../ui/toast'
import { Sample } from './Sample'
import { RangeSetting, TextSetting } from './settings'

export function MarkSamples() {
  return (
    <>
      <Sample name="SettingsRow">
        <SettingsRow
          title="昵称"
          value="一个长得在一行里怎么也放不下的昵称呀"
          onTap={() => showToast('昵称')}
        />
        <SettingsRow isCard title="导出账单" onTap={() => showToast('导出账单')} />
        <SettingsRow title="进度" trailing={<RoundProgressBar label="进度" value={0.4} />} />
      </Sample>
      <SwitchSample />
      <TabSample />
      <SortSample />
      <ReorderSample />
      <HighlightSample />
      <Sample name="ValueLabelChip">
        <span>
          <ValueLabelChip value="30" label="天" onTap={() => showToast('30 天')} />
        </span>
      </Sample>
      <ProgressSample />
      <FitSample />
      <Sample name="OutlinedText">
        <strong style={{ fontSize: 32 }}>
          <OutlinedText width={1}>记账 365 天</OutlinedText>
        </strong>
      </Sample>
      <Sample name="ThinDivider">
        <ThinDivider color="#999999" inset={16} />
      </Sample>
      <Sample name="EmptyStateCard">
        <EmptyStateCard>这里还没有内容</EmptyStateCard>
      </Sample>
      <Sample name="EmptyStateView">
        <EmptyStateView text="暂无记录" />
      </Sample>
      <Sample name="RoundBackButton">
        <RoundBackButton onTap={() => showToast('返回')} icon={comment} iconColor="#e26955" fill="#fdf2c7" />
      </Sample>
      <Sample name="BottomButtonBar">
        <BottomButtonBar gap={4} background="#fffbeb" onTap={() => showToast('下一步')}>
          下一步
        </BottomButtonBar>
      </Sample>
      <Sample name="ProfileAvatar" about="没有人，和头像打不开的人">
        <ProfileAvatar profile={null} size={36} borderWidth={2} borderColor="#fbde73" />
        <ProfileAvatar
          profile={{ avatar: 'http://nowhere.localhost/a.png', gender: 1 }}
          size={36}
          borderWidth={2}
          borderColor="#fbde73"
        />
      </Sample>
      <Sample name="NetworkImage" about="按图片本身的大小">
        <NetworkImage source={flag} scale={2} />
      </Sample>
      <Sample name="ShareChannelButton">
        <span>
          <ShareChannelButton icon={comment} label="发给搭子" onTap={() => showToast('发给搭子')} />
        </span>
      </Sample>
    </>
  )
}

function SwitchSample() {
  const [isOn, setOn] = useState(true)
  return (
    <Sample name="SettingSwitchRow" about="大小两种开关">
      <SettingSwitchRow title="AI聊天消息回复" value={isOn} onChange={setOn}>
        <p className="regular13_999999">开关下面的说明</p>
      </SettingSwitchRow>
      <SettingSwitchRow
        title="开始自动记账"
        value={isOn}
        onChange={setOn}
        insets={20}
        hasShadow={false}
        trailing={<img src={comment} alt="" width={20} height={20} />}
      />
      <ToggleSwitch isSmall label="小开关" value={isOn} onChange={setOn} />
    </Sample>
  )
}

const tabs = ['支出', '收入', '结余'] as const

function TabSample() {
  const [chosen, setChosen] = useState<(typeof tabs)[number]>('支出')
  return (
    <Sample name="TabBar" about="每页第一次打开时才画，之后保持原样">
      <TabBar tabs={tabs} chosen={chosen} onChoose={setChosen} />
      <TabBar
        tabs={tabs}
        chosen={chosen}
        onChoose={setChosen}
        indicator={<TabHighlightBar color="#65b4ff33" />}
      />
      {tabs.map((tab) => (
        <KeepAliveWrapper key={tab} isShown={tab === chosen}>
          <input aria-label={tab} placeholder={`${tab}页里写点什么`} />
        </KeepAliveWrapper>
      ))}
    </Sample>
  )
}

function SortSample() {
  const controller = useRef<DragSortController>(null)
  return (
    <Sample name="DragSortGrid" about="拖到另一行上交换；点一下和第一行交换">
      <DragSortGrid
        items={['现金', '银行卡', '余额']}
        keyOf={(item) => item}
        itemHeight={56}
        gap={16}
        controller={controller}
        onReorder={(from, to) => showToast(`${from + 1} 和 ${to + 1} 交换`)}
      >
        {(item, index) => <SettingsRow title={item} onTap={() => controller.current?.swapItems(index, 0)} />}
      </DragSortGrid>
    </Sample>
  )
}

function ReorderSample() {
  const [accounts, setAccounts] = useState<readonly string[]>(['现金', '银行卡', '余额', '公交卡'])
  return (
    <Sample name="ReorderList" about="按住一行，或拖动右边的图标，移到别处">
      <ReorderList
        items={accounts}
        keyOf={(account) => account}
        onMove={(from, to) => setAccounts(moved(accounts, from, to))}
      >
        {(account) => <SettingsRow isCard title={account} value={<DragHandle />} hasArrow={false} />}
      </ReorderList>
    </Sample>
  )
}

function HighlightSample() {
  const [keyword, setKeyword] = useState('早餐')
  const [rect, setRect] = useState<Rect | null>(null)
  return (
    <Sample
      name="KeywordHighlightText"
      about={rect ? `位置 ${Math.round(rect.x)}, ${Math.round(rect.y)}` : ''}
    >
      <TextSetting label="关键词" value={keyword} onChange={setKeyword} />
      <ChildRectReporter onRect={setRect}>
        <KeywordHighlightText text="周一早餐和周二早餐，还有午饭" keyword={keyword} />
      </ChildRectReporter>
    </Sample>
  )
}

function ProgressSample() {
  const [percent, setPercent] = useState('40')
  return (
    <Sample name="RoundProgressBar">
      <TextSetting label="百分比" value={percent} onChange={setPercent} />
      <RoundProgressBar label="进度" value={Number(percent) / 100} height={16} />
      <RoundProgressBar
        label="渐变进度"
        value={Number(percent) / 100}
        fill="linear-gradient(90deg, #fbde73, #ee7782)"
      />
    </Sample>
  )
}

function FitSample() {
  const [height, setHeight] = useState(1)
  return (
    <Sample name="FitHeightBox" about="只缩小，不放大">
      <RangeSetting label="高度" value={height} onChange={setHeight} />
      <FitHeightBox height={40 + height * 160}>
        <EmptyStateCard>放不下的时候，整张卡片一起变小</EmptyStateCard>
      </FitHeightBox>
    </Sample>
  )
}
