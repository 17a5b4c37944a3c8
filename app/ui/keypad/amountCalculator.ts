import { centsOfYuan, formatAmountNumber } from '../../core/amounts'
import { CalculatorBtnType } from './CalculatorBtnType'

/** The keys that end an input. They leave the text as it is: its value goes to the keypad's owner. */
export function endsInput(key: CalculatorBtnType): boolean {
  const { save, again, confirm } = CalculatorBtnType
  return key === save || key === again || key === confirm
}

/** Amounts are typed as a short sum: numbers with up to two decimals, joined by "+" and "-". */
export class AmountCalculator {
  /** The text was given, not typed: the first digit begins anew instead of making a third decimal. */
  constructor(private isGiven = false) {}

  /** The text after a key. A key that isn't accepted leaves it as it is. */
  type(text: string, key: CalculatorBtnType): string {
    const { isGiven } = this
    this.isGiven = false
    switch (key) {
      case CalculatorBtnType.clear:
        return ''
      case CalculatorBtnType.del:
        return text.slice(0, -1)
      case CalculatorBtnType.dot:
        return acceptsDot(text) ? `${text}.` : text
      case CalculatorBtnType.plus:
      case CalculatorBtnType.minus:
        return withOperator(text, key.text)
      default:
        return withDigit(text, key.text, isGiven)
    }
  }
}

/** Takes one more digit below it, and none from it on. */
const largest = 1_000_000

const isOperatorText = (text: string) => text === '+' || text === '-'
const lastOperand = (text: string) => text.split(/[+-]/).at(-1) ?? ''

function withDigit(text: string, digit: string, isGiven: boolean): string {
  const operand = lastOperand(text)
  const isFull = /^\d+\.\d{2}$/.test(operand)
  if (isFull && !isGiven) return text
  if (Number(operand) >= largest && !text.endsWith('.')) return text
  return isFull ? digit : text + digit
}

function acceptsDot(text: string): boolean {
  const operand = lastOperand(text)
  return operand !== '' && !operand.includes('.') && Number(operand) < largest
}

function withOperator(text: string, operator: string): string {
  if (text === '') return operator === '-' ? '-' : ''
  if (text.endsWith('.')) return text
  if (isOperatorText(text.slice(-1))) return text.slice(0, -1) + operator
  // Never more than one operator between two numbers: what stands there is worked out first.
  return `${/[+-]/.test(text) ? evaluateAmountExpression(text) : text}${operator}`
}

/** The value as text. Nothing for a text without any number, such as a lone "-". */
export function evaluateAmountExpression(text: string): string | null {
  if (text === '') return '0'
  const numbers = text.match(/[+-]?\d+\.?\d*/g)
  // In cents, because 0.1 + 0.2 isn't 0.3 in binary numbers.
  const cents = numbers?.reduce((sum, number) => sum + centsOfYuan(Number(number)), 0)
  return cents === undefined ? null : formatAmountNumber(cents / 100)
}
