import { describe, expect, test, vi } from 'vitest'
import { AppEventBus } from './AppEventBus'
import {
  formatAmountNumber,
  formatAmountWithWan,
  formatCompactAmount,
  formatSignedAmount,
  formatWholeYuan,
} from './amounts'
import { BaseViewModel } from './BaseViewModel'
import { getLogger, listenToLog, maskSecrets } from './log'
import { flattenManifest, manifestValue, readManifestValueOrNull, setBuildSettings } from './manifest'
import { Observable } from './Observable'
import { ObservableList } from './ObservableList'
import { SharedScope } from './SharedScope'
import {
  clearStoreBox,
  getStoreValue,
  readStoreJsonMap,
  StoreBox,
  setStoreValue,
  tryStoreValue,
} from './StoreBox'
import { StoredSetting } from './StoredSetting'
import { commonStore } from './stores'
import { toChineseNumeral } from './toChineseNumeral'

const laterTurn = () => new Promise((done) => setTimeout(done))

describe('Observable', () => {
  test('React hears at once, listeners later; both once for each assignment', async () => {
    const value = new Observable(1)
    const [drawn, heard] = [vi.fn(), vi.fn()]
    value.subscribe(drawn)
    value.listen(heard)
    value.value = 2
    value.value = 2
    expect([drawn.mock.calls.length, heard.mock.calls.length]).toEqual([2, 0])
    await laterTurn()
    expect(heard).toHaveBeenCalledTimes(2)
  })

  test('an empty value says how to deal with it; a closed one stays', () => {
    const value = new Observable<string | null>(null)
    expect(() => value.value).toThrow('获取值为空')
    expect([value.hasValue, value.valueOrNull]).toEqual([false, null])
    value.close()
    value.value = 'late'
    expect(value.valueOrNull).toBeNull()
  })
})

describe('ObservableList', () => {
  test.each<[string, (list: ObservableList<string>) => unknown, string[], string[]]>([
    [
      'addItem',
      (list) => list.addItem('d'),
      ['a', 'b', 'a', 'd'],
      ['ElementChange:OperationType.add,3,null=>d'],
    ],
    [
      'setItemAt',
      (list) => list.setItemAt(1, 'x'),
      ['a', 'x', 'a'],
      ['ElementChange:OperationType.update,1,b=>x'],
    ],
    ['setItemAt with an equal item', (list) => list.setItemAt(1, 'b'), ['a', 'b', 'a'], []],
    [
      'removeItemsWhere',
      (list) => list.removeItemsWhere((item) => item === 'a'),
      ['b'],
      ['ElementChange:OperationType.remove,0,a=>null,ElementChange:OperationType.remove,2,a=>null'],
    ],
    ['removeItem not there', (list) => list.removeItem('z'), ['a', 'b', 'a'], []],
    ['removeLastItem', (list) => list.removeLastItem(), ['a', 'b'], ['RangeChange:2,[a]=>0']],
    ['clearList', (list) => list.clearList(), [], ['RangeChange:0,[a, b, a]=>0']],
    ['addAllItems of nothing', (list) => list.addAllItems([]), ['a', 'b', 'a'], []],
    [
      'sortItems',
      (list) => list.sortItems(),
      ['a', 'a', 'b'],
      ['ElementChange:OperationType.update,1,b=>a,ElementChange:OperationType.update,2,a=>b'],
    ],
    [
      'setRangeItems',
      (list) => list.setRangeItems(0, 2, ['_', 'x', 'b'], 1),
      ['x', 'b', 'a'],
      ['ElementChange:OperationType.update,0,a=>x'],
    ],
    [
      'replaceObservableList',
      (list) => list.replaceObservableList(['z']),
      ['z'],
      ['RangeChange:0,[a, b, a]=>[z]'],
    ],
  ])('%s posts one change or none', async (_name, operate, items, posted) => {
    const list = new ObservableList(['a', 'b', 'a'])
    const [before, changes] = [list.items, [] as string[]]
    list.listen((change) => changes.push(String(change)))
    operate(list)
    await laterTurn()
    expect(list.items).toEqual(items)
    expect(changes).toEqual(posted)
    expect(list.items === before).toBe(posted.length === 0)
  })
})

test('a view model that is gone hears and changes nothing', async () => {
  class Page extends BaseViewModel {
    readonly name = new Observable('')
    override initViewModel() {
      this.watchObservables([this.name])
    }
  }
  const page = new Page()
  const redraw = vi.fn()
  page.subscribe(redraw)
  page.initViewModel()
  page.name.value = 'a'
  await laterTurn()
  expect(redraw).toHaveBeenCalledTimes(1)
  page.disposeViewModel()
  page.name.value = 'late'
  await laterTurn()
  expect(page.name.value).toBe('a')
  expect(redraw).toHaveBeenCalledTimes(1)
})

test('the pages of a group share one instance until the last of them closes', () => {
  const drafts = new SharedScope('import', () => ({ path: '' }))
  class Page extends BaseViewModel {
    readonly draft = this.share(drafts)
  }
  const [first, second] = [new Page(), new Page()]
  first.draft.path = '/a.csv'
  first.disposeViewModel()
  const third = new Page()
  expect([second.draft.path, third.draft]).toEqual(['/a.csv', second.draft])
  for (const page of [second, third]) page.disposeViewModel()
  expect(new Page().draft.path).toBe('')
})

test('the event bus: of the subscriptions under a key the newest hears, and each ends alone', async () => {
  class Saved {}
  const bus = new AppEventBus()
  const [old, next] = [vi.fn(), vi.fn()]
  const endOld = bus.subscribeEvent(Saved, old, 'home')
  const endNext = bus.subscribeEvent(Saved, next, 'home')
  endOld()
  bus.fireEvent(new Saved())
  expect(next).not.toHaveBeenCalled()
  await laterTurn()
  expect([old.mock.calls.length, next.mock.calls.length]).toEqual([0, 1])
  const last = vi.fn()
  const endLast = bus.subscribeEvent(Saved, last, 'home')
  bus.fireEvent(new Saved())
  await laterTurn()
  endLast()
  bus.fireEvent(new Saved())
  await laterTurn()
  expect([next.mock.calls.length, last.mock.calls.length]).toEqual([2, 1])
  endNext()
  bus.fireEvent(new Saved())
  await laterTurn()
  expect(next).toHaveBeenCalledTimes(2)
})

test('store boxes keep kinds apart and themselves too', () => {
  const [one, other] = [new StoreBox('one'), new StoreBox('other')]
  expect(getStoreValue(1, 'count', one)).toBe(1)
  setStoreValue(0, 'count', one)
  setStoreValue({ a: 1 }, 'map', one)
  setStoreValue('x', 'text', other)
  expect(getStoreValue(1, 'count', one)).toBe(0)
  expect(getStoreValue({ b: 2 }, 'map', one)).toEqual({ b: 2 })
  expect(readStoreJsonMap(one, 'map')).toEqual({ a: 1 })
  expect(readStoreJsonMap(one, 'absent')).toEqual({})
  clearStoreBox(one)
  expect(getStoreValue(1, 'count', one)).toBe(1)
  expect(getStoreValue('', 'text', other)).toBe('x')
})

test('a full storage keeps the old value, and only those hear of it who ask', () => {
  const box = new StoreBox('full')
  setStoreValue(1, 'count', box)
  vi.spyOn(localStorage, 'setItem').mockImplementation(() => {
    throw new DOMException('full', 'QuotaExceededError')
  })
  setStoreValue(2, 'count', box)
  expect([tryStoreValue(2, 'count', box), getStoreValue(0, 'count', box)]).toEqual([false, 1])
})

test('a damaged text counts as nothing stored', () => {
  localStorage.setItem('user.store/user_info', '{"id":')
  expect(getStoreValue('none', 'user_info', new StoreBox('user.store'))).toBe('none')
})

test('a stored setting is written before anybody is told', async () => {
  const setting = new StoredSetting<string>(new StoreBox('user.store'), 'notice', '{}')
  const told = vi.fn(() => getStoreValue('', 'notice', new StoreBox('user.store')))
  const toldOfChange = vi.fn()
  setting.observableValue.subscribe(told)
  setting.notifier.subscribe(toldOfChange)
  for (const value of ['{"matched":true}', '{"matched":true}']) setting.writeStoredSetting(value)
  expect(told).toHaveReturnedWith('{"matched":true}')
  expect([told, toldOfChange].map(({ mock }) => mock.calls.length)).toEqual([2, 1])
  expect(new StoredSetting<string>(new StoreBox('user.store'), 'notice', '{}').value).toBe('{"matched":true}')
})

test('the manifest: every leaf by its path', () => {
  expect(() => manifestValue('api/url')).toThrow('before the server')
  setBuildSettings({ origin: 'http://anna.localhost:5180', debug: true })
  expect(manifestValue('api/url')).toBe('http://anna.localhost:5180')
  expect(readManifestValueOrNull(0, 'api/responseType')).toBeNull()
  expect(flattenManifest({ a: { '@serialize': true, b: 1 } })).toEqual([['a', '{"@serialize":true,"b":1}']])
  expect(() => flattenManifest({ a: { b: [1] as never } })).toThrow(
    'Manifest value illegal:path:a/b ---value:1',
  )
})

test('a kept record is read anew only after its text has changed, also by another tab', () => {
  const symbol = (text: string) => JSON.stringify(JSON.stringify({ currency_symbol: text }))
  localStorage.setItem('common.store/currency_info', symbol('$'))
  const first = commonStore().currencyInfo
  expect([first.currency_symbol, commonStore().currencyInfo === first]).toEqual(['$', true])
  localStorage.setItem('common.store/currency_info', symbol('€'))
  expect(commonStore().currencySymbol).toBe('€')
})

test('Chinese numerals', () => {
  const numerals = '零 七 十 十五 二十 一百 一百零五 一百一十 一千零一十 一万零一 一万五千'
  const values = [0, 7, 10, 15, 20, 100, 105, 110, 1010, 10_001, 15_000]
  expect(values.map(toChineseNumeral).join(' ')).toBe(numerals)
})

test('amounts', () => {
  expect([12345, -5, 0].map((cents) => formatSignedAmount(cents))).toEqual(['+¥123.45', '-¥0.05', '¥0.00'])
  expect(formatSignedAmount(12345, { showPlus: false })).toBe('¥123.45')
  expect([999999, 1000000, 1005000, -1234567, 0].map((cents) => formatAmountWithWan(cents))).toEqual([
    '¥9999.99',
    '¥1.00w+',
    '¥1.00w+',
    '-¥1.23w+',
    '¥0.00',
  ])
  expect([12, 12.5, -2, 0.125].map(formatAmountNumber)).toEqual(['12', '12.50', '-2', '0.13'])
  expect([1999, -1999, 10_000_000].map((cents) => formatWholeYuan(cents))).toEqual(['¥19', '-¥19', '¥10w+'])
  const compact = [10_000, 10_000.01, 100_000, 100_000.01, 9_999_999.5, 10_000_000, -20_000]
  expect(compact.map((yuan) => formatCompactAmount(yuan))).toEqual([
    ...['¥10000.00', '¥1.00w', '¥10.00w', '¥10w', '¥999w', '¥1kw', '¥-20000.00'],
  ])
  commonStore().saveCurrencyInfo({ national_flag: '', currency_code: 'USD', currency_symbol: '$' })
  expect(formatSignedAmount(100)).toBe('+$1.00')
})

test.each([
  ['{"Token":"abc.def","ID":3}', '{"Token":***,"ID":3}'],
  ['Authorization: Bearer abc123', 'Authorization: ***'],
  ['Authorization: Basic b3BlcmF0b3I=', 'Authorization: ***'],
  ['sent Bearer abc-123 twice', 'sent Bearer *** twice'],
  ['{"PhoneCode":"123456"}', '{"PhoneCode":***}'],
  ['{"jump_link":"user_id=7&sign=ab","auth_code":"xyz"}', '{"jump_link":***,"auth_code":***}'],
  ['{"data":"{\\"token\\":\\"abc\\",\\"a\\":1}"}', '{"data":"{\\"token\\":***,\\"a\\":1}"}'],
  ['code= 200, msg=ok', 'code= 200, msg=ok'],
  ['{"code":200,"data":{"code":"K8QX7P"}}', '{"code":200,"data":{"code":***}}'],
  ['http://pocket.test/api/user/profile/K8QX7P', 'http://pocket.test/api/user/profile/***'],
  ['{"nickname":"安娜","phone":"+8613800000001"}', '{"nickname":***,"phone":"+***"}'],
  ['?phone=%2B8613800000001&at=1798600000000', '?phone=%2B***&at=1798600000000'],
])('the log line %s is written as %s', (line, written) => {
  expect(maskSecrets(line)).toBe(written)
  const lines: string[] = []
  const end = listenToLog((record) => lines.push(`${record.logger} ${record.message}`))
  getLogger('Test').info(line)
  end()
  expect(lines).toEqual([`Test ${written}`])
})

test('a web page that writes a line of backslashes keeps the phone busy for no seconds', () => {
  const line = '\\'.repeat(200_000)
  expect(maskSecrets(line)).toBe(line)
})
