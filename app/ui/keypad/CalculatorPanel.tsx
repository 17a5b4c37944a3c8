import { useState } from 'react'
import { formatAmountNumber } from '../../core/amounts'
import type { Observable } from '../../core/Observable'
import { appRouter } from '../../core/router'
import { commonStore } from '../../core/stores'
import { dismissOverlay, showOverlay } from '../overlay'
import { AmountKeypad } from './AmountKeypad'
import { AmountCalculator, endsInput, evaluateAmountExpression } from './amountCalculator'
import { CalculatorBtnType } from './CalculatorBtnType'
import styles from './CalculatorPanel.module.css'

const calculatorTag = 'calculator_dialog'

interface Props {
  title?: string
  label?: string
  showSkip?: boolean
  /** yuan that were typed before */
  entered?: number | undefined
  onConfirm(key: CalculatorBtnType, yuan: number): void
}

/** The panel over the page that needs the amount. Ends when it is gone. */
export function showCalculatorDialog(options: Omit<Props, 'label'>): Promise<void> {
  return showOverlay<void>(<CalculatorPanel {...options} />, {
    tag: calculatorTag,
    align: 'bottom',
    maskColor: 'transparent',
  })
}

/** Asks for an amount and has it saved. One that couldn't be saved needn't be typed again. */
export async function askAndSaveAmount(
  {
    isOpen,
    ...options
  }: Pick<Props, 'title' | 'showSkip' | 'entered'> & {
    /** True while the panel stands there. */
    isOpen?: Observable<boolean> | undefined
  },
  save: (yuan: number) => Promise<boolean>,
): Promise<void> {
  const page = appRouter().top
  let entered = 0
  let isSaved = Promise.resolve(true)
  if (isOpen) isOpen.value = true
  await showCalculatorDialog({
    ...options,
    onConfirm: (key, yuan) => {
      if (key !== CalculatorBtnType.save) return
      entered = yuan
      isSaved = save(yuan)
    },
  })
  if (isOpen) isOpen.value = false
  if (!(await isSaved) && appRouter().top === page)
    await askAndSaveAmount({ ...options, isOpen, entered }, save)
}

/** Asks for an amount outside the bill editor. */
export function CalculatorPanel({ title = '', label = '', showSkip = false, entered, onConfirm }: Props) {
  const [calculator] = useState(() => new AmountCalculator(entered !== undefined))
  const [text, setText] = useState(entered ? formatAmountNumber(entered) : '')
  const press = (key: CalculatorBtnType) => {
    if (!endsInput(key)) return setText(calculator.type(text, key))
    const value = evaluateAmountExpression(text)
    if (value === null) return
    dismissOverlay(calculatorTag)
    onConfirm(key, Number(value))
  }
  return (
    <section className={styles.panel} aria-label={title || '输入金额'}>
      {title && (
        <header>
          <h2 className="medium14_333333">{title}</h2>
          {showSkip && (
            <button type="button" className="regular14_999999" onClick={() => dismissOverlay(calculatorTag)}>
              跳过
            </button>
          )}
        </header>
      )}
      <p className={styles.amount}>
        <span className="regular13_999999">{label}</span>
        <output className="dinproM21_333333">
          {commonStore().currencySymbol}
          {text || '0.00'}
        </output>
      </p>
      <AmountKeypad functionKey={CalculatorBtnType.clear} onKey={press} onDeleteHold={() => setText('')} />
    </section>
  )
}
