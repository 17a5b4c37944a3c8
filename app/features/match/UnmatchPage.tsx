import { UnmatchConfirmPage } from './UnmatchConfirmPage'
import type { UnmatchViewModel } from './UnmatchViewModel'

const vaultNotice =
  '2、解除匹配后，创建的个人小金库会做保留，但是解除匹配之前需要用户主动注销双人小金库，否则将无法正常解除匹配。'
const personNotices = [
  '1、解除匹配后，双方共同的账本会关闭，一起制定的攒钱计划、心愿和预算会留在里面，期间新建的定时记账会停止；各自带来的数据会随各自返回。',
  vaultNotice,
  '3、解除匹配再重新恢复匹配，将以全新的账本开始使用，一起制定的攒钱计划、心愿和小管家会恢复，停止的定时记账可在“已结束”中重新开启，之前的账单可在【我的-历史数据】中导入。',
  '4、如果解除匹配后再注销账号，原账号数据将被清空且无法恢复。',
]
const mascotNotices = [
  '1、和小啾朵解除匹配后，用户可正常和其他用户进行匹配绑定使用。',
  vaultNotice,
  '3、和小啾朵解除匹配后，重新匹配用户之后会以全新的账本开始使用，之前产生的记账流水数据可在【我的-历史数据】中恢复。',
  '4、和小啾朵解除匹配后，如果注销账号，则原账号和账号下的记账数据将会被清空并无法恢复。',
]

export function UnmatchPage({ viewModel }: { viewModel: UnmatchViewModel }) {
  return (
    <UnmatchConfirmPage
      title="解除匹配"
      intro="您好，解除匹配前，请先阅读以下内容："
      notices={viewModel.isWithMascot ? mascotNotices : personNotices}
      statement="我已阅读上文并确认解除匹配"
      confirmText="确认解除匹配"
      onConfirm={() => viewModel.confirm()}
    />
  )
}
