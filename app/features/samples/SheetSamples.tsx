import { useState } from 'react'
import { showCustomMessageDialog } from '../../ui/dialogs/CustomMessageDialog'
import { dismissOverlay } from '../../ui/overlay'
import { showActionSheet } from '../../ui/sheets/ActionSheet'
import { keyboardInputTag, showKeyboardInputSheet } from '../../ui/sheets/KeyboardInputSheet'
import { closeNumberKeyboard, showNumberKeyboardDialog } from '../../ui/sheets/NumberKeyboardDialog'
import { showSavingPlanListSheet } from '../plan/SavingSchedulePanel'
import { AnswerSample } from './Sample'
import { SwitchSetting, TextSetting } from './settings'

const plans = [
  { name: '海边旅行', target: 50_000 },
  { name: '一个长得在一行里怎么也放不下的存钱计划的名字呀', target: 1_234_567_890 },
]

export function SheetSamples() {
  return (
    <>
      <NumberKeyboardSample />
      <KeyboardInputSample />
      <ActionSheetSample />
      <AnswerSample
        name="SavingSchedulePanel"
        about="点击或上拉箭头可以展开"
        run={() => showSavingPlanListSheet({ items: plans, periodWord: '12月' })}
      />
    </>
  )
}

function ActionSheetSample() {
  const openMenu = () =>
    new Promise((answer) =>
      showActionSheet([
        { label: <span className="medium17_333333">编辑</span>, onTap: () => answer('编辑') },
        {
          label: <span className="medium17_E26955">删除</span>,
          onTap: async () =>
            answer(await showCustomMessageDialog({ title: '确定要删除吗？', buttons: 'both' })),
        },
      ]),
    )
  return <AnswerSample name="showActionSheet" about="“删除”会再打开一个弹窗" run={openMenu} />
}

function KeyboardInputSample() {
  const [hintText, setHintText] = useState('说点什么吧')
  const [maxLength, setMaxLength] = useState('30')
  const [buttonText, setButtonText] = useState('评论')
  const [multiLine, setMultiLine] = useState(false)
  const run = async () => {
    let sent: string | undefined
    await showKeyboardInputSheet({
      hintText,
      maxLength: Number(maxLength),
      multiLine,
      ...(buttonText && { buttonText }),
      onSubmit(text) {
        sent = text
        dismissOverlay(keyboardInputTag)
      },
    })
    return sent
  }
  return (
    <AnswerSample name="showKeyboardInputSheet" run={run}>
      <TextSetting label="提示" value={hintText} onChange={setHintText} />
      <TextSetting label="最多字数" value={maxLength} onChange={setMaxLength} />
      <TextSetting label="按钮（空：图标）" value={buttonText} onChange={setButtonText} />
      <SwitchSetting label="多行" value={multiLine} onChange={setMultiLine} />
    </AnswerSample>
  )
}

function NumberKeyboardSample() {
  const [text, setText] = useState('')
  const [allowNegative, setAllowNegative] = useState(false)
  const [calculatorOption, setCalculatorOption] = useState(false)
  const run = () =>
    showNumberKeyboardDialog({
      initialText: text,
      allowNegative,
      calculatorOption,
      onChange: setText,
      onConfirm: closeNumberKeyboard,
    })
  return (
    <AnswerSample name="showNumberKeyboardDialog" run={run}>
      <TextSetting label="金额" value={text} onChange={setText} />
      <SwitchSetting label="可以为负数" value={allowNegative} onChange={setAllowNegative} />
      <SwitchSetting label="首个数字替换原金额" value={calculatorOption} onChange={setCalculatorOption} />
    </AnswerSample>
  )
}
