import { useState } from 'react'
import { showCustomMessageDialog } from '../../ui/dialogs/CustomMessageDialog'
import { whileLoading } from '../../ui/loading'
import { showToast } from '../../ui/toast'
import { AnswerSample } from './Sample'
import { ChoiceSetting, SwitchSetting, TextSetting } from './settings'

const layouts = ['both', 'confirm', 'none'] as const

export function DialogSamples() {
  return (
    <>
      <MessageDialogSample />
      <AnswerSample
        name="whileLoading"
        about="两秒后自动关闭"
        run={() => whileLoading(() => new Promise((done) => setTimeout(done, 2000)))}
      />
      <ToastSample />
    </>
  )
}

function MessageDialogSample() {
  const [title, setTitle] = useState('确定要删除该计划吗？')
  const [content, setContent] = useState('删除后无法恢复')
  const [buttons, setButtons] = useState<(typeof layouts)[number]>('both')
  const [waits, setWaits] = useState(false)
  const run = () =>
    showCustomMessageDialog({
      title,
      content,
      buttons,
      countdownSeconds: waits ? 5 : 0,
      showBottomClose: buttons === 'none',
    })
  return (
    <AnswerSample name="showCustomMessageDialog" run={run}>
      <TextSetting label="标题" value={title} onChange={setTitle} />
      <TextSetting label="内容" value={content} onChange={setContent} />
      <ChoiceSetting label="按钮" value={buttons} onChange={setButtons} options={layouts} />
      <SwitchSetting label="倒计时 5 秒" value={waits} onChange={setWaits} />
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
