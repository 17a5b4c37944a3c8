import { expect, test } from 'vitest'
import { AmountCalculator, evaluateAmountExpression } from './amountCalculator'
import { CalculatorBtnType } from './CalculatorBtnType'

function typed(keys: string, { from = '', replace = false } = {}): string {
  const calculator = new AmountCalculator(replace)
  return [...keys].reduce((text, key) => {
    const type =
      key === '<' ? CalculatorBtnType.del : CalculatorBtnType.members.find((member) => member.text === key)
    return type ? calculator.type(text, type) : text
  }, from)
}

test.each([
  ['12.345', '12.34'],
  ['05', '05'],
  ['99999999', '9999999'],
  ['9999999.', '9999999'],
  ['999999.999', '999999.99'],
  ['.', ''],
  ['+', ''],
  ['-', '-'],
  ['-+', '+'],
  ['5.+', '5.'],
  ['5+.', '5+'],
  ['5+-', '5-'],
  ['3+4-', '7-'],
  ['1.5+1+', '2.50+'],
  ['-5+', '-5+'],
  ['12<<<', ''],
])('the keys %s give "%s"', (keys, text) => {
  expect(typed(keys)).toBe(text)
})

test('a given amount is replaced by the first digit that does not fit any more', () => {
  expect(typed('5', { from: '12.34', replace: true })).toBe('5')
  expect(typed('5', { from: '12.34' })).toBe('12.34')
  expect(typed('+3.456', { from: '12.50', replace: true })).toBe('6')
})

test.each([
  ['', '0'],
  ['12.5+3', '15.50'],
  ['5+', '5'],
  ['12.', '12'],
  ['0.1+0.2', '0.30'],
  ['3-5', '-2'],
  ['-', null],
])('"%s" is worth %s', (text, value) => {
  expect(evaluateAmountExpression(text)).toBe(value)
})
