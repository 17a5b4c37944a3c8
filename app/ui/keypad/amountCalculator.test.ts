import { expect, test } from 'vitest'
import { AmountCalculator, evaluateAmountExpression } from './amountCalculator'
import { CalculatorBtnType } from './CalculatorBtnType'

function typed(keys: string, { from = '', isGiven = false } = {}): string {
  const calculator = new AmountCalculator(isGiven)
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

test('the first digit replaces a full amount that was given, and none that was typed', () => {
  const given = (from: string, keys: string) => typed(keys, { from, isGiven: true })
  expect(given('12.34', '5')).toBe('5')
  expect(typed('5', { from: '12.34' })).toBe('12.34')
  expect(given('', '20.555')).toBe('20.55')
  expect(given('', '-5.555')).toBe('-5.55')
  expect(given('12.50', '+3.456')).toBe('12.50+3.45')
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
