import { useState } from 'react'
import { pause } from '../../core/pause'
import { PillButton } from '../../ui/buttons'
import { showCustomMessageDialog } from '../../ui/dialogs/CustomMessageDialog'
import { showQueuedDialog } from '../../ui/dialogs/SmartDialogManager'
import { whileLoading } from '../../ui/loading'
import { ShowReultTypeEnum, showResultToast } from '../../ui/resultToast'
import { showToast } from '../../ui/toast'
import { userService } from '../account/UserService'
import { showPartnerMessage } from '../notice/InAppNotificationSlot'
import { AnswerSample, Sample } from './Sample'
import { ChoiceSetting, SwitchSetting, TextSetting } from './settings'

const layouts = ['both', 'confirm', 'none'] as const

export function DialogSamples() {
  return (
    <>
      <MessageDialogSample />
      <AnswerSample name="whileLoading" about="两秒后自动关闭" run={() => whileLoading(() => pause(2000))} />
      <ToastSample />
      <AnswerSample
        name="showQueuedDialog"
        about="一次排入七个：第一个先打开，其余按优先级；同名的只出现一次，出错的不影响后面"
        run={queueDialogs}
      />
      <PartnerMessageSample />
      <Sample name="PillButton">
        <PillButton onTap={() => showResultToast(ShowReultTypeEnum.succeed, '恢复成功')}>成功</PillButton>
        <PillButton
          color="#f0f0f0"
          className="medium15_666666"
          onTap={() => showResultToast(ShowReultTypeEnum.failed, '恢复失败，请检查网络后重试')}
        >
          失败
        </PillButton>
      </Sample>
    </>
  )
}

function MessageDialogSample() {
  const [title, setTitle] = useState('确定要删除该计划吗？')
  const [content, setContent] = useState('删除后无法恢复')
  const [buttons, setButtons] = useState<(typeof layouts)[number]>('both')
  const [waits, setWaits] = useState(false)
  const [staysOpen, setStaysOpen] = useState(false)
  const run = () =>
    showCustomMessageDialog({
      title,
      content,
      buttons,
      countdownSeconds: waits ? 5 : 0,
      showTopClose: staysOpen,
      showBottomClose: !staysOpen && buttons === 'none',
      onButton(confirmed) {
        if (staysOpen) showToast(confirmed ? '已确认' : '已取消')
        return false
      },
      keepOpenCheck: (button) => staysOpen && button !== 0,
    })
  return (
    <AnswerSample name="showCustomMessageDialog" run={run}>
      <TextSetting label="标题" value={title} onChange={setTitle} />
      <TextSetting label="内容" value={content} onChange={setContent} />
      <ChoiceSetting label="按钮" value={buttons} onChange={setButtons} options={layouts} />
      <SwitchSetting label="倒计时 5 秒" value={waits} onChange={setWaits} />
      <SwitchSetting label="只有叉号能关闭" value={staysOpen} onChange={setStaysOpen} />
    </AnswerSample>
  )
}

async function queueDialogs() {
  const ask = (title: string) => () => showCustomMessageDialog({ title })
  const fail = () => {
    throw new Error('打不开')
  }
  const answers = await Promise.allSettled([
    showQueuedDialog(ask('第一个')),
    showQueuedDialog(ask('低')),
    showQueuedDialog(ask('高'), { priority: 'high' }),
    showQueuedDialog(ask('普通'), { priority: 'normal' }),
    showQueuedDialog(ask('同名'), { tag: 'same' }),
    showQueuedDialog(ask('同名'), { tag: 'same' }),
    showQueuedDialog(fail, { priority: 'normal' }),
  ])
  return answers.map((answer) => (answer.status === 'fulfilled' ? answer.value : String(answer.reason)))
}

function PartnerMessageSample() {
  const [content, setContent] = useState('今天的晚饭我来记吧，你别忘了早上的地铁哦')
  const partner = userService().getFriendInfo()
  return (
    <AnswerSample
      name="InAppNotificationSlot"
      about="三秒后从顶部滑出；应用在后台时，回来才出现"
      run={async () => {
        await pause(3000)
        showPartnerMessage({ user_id: partner?.id ?? 0, content })
      }}
    >
      <TextSetting label="消息" value={content} onChange={setContent} />
    </AnswerSample>
  )
}

function ToastSample() {
  const [text, setText] = useState('添加成功')
  return (
    <AnswerSample name="showToast" run={() => showToast(text)}>
      <TextSetting label="文字" value={text} onChange={setText} />
    </AnswerSample>
  )
}
