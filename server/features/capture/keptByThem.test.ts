import { expect, test } from 'vitest'
import { keptByThem } from './keptByThem'

test.each([
  ['小满', '江河', '转给老江', '可能是你们之间的转账'],
  ['小满', '江河', '转给小江', '你们之间的转账'],
  ['小满', '老江', '转给江哥', '你们之间的转账'],
  ['梨子熟透了', '老何', '来自梨子', '可能是你们之间的转账'],
  ['妈妈的小棉袄', '老何', '来自妈妈', ''],
])('%s, whose partner is %s, finds “%s” in a picture', (finder, partner, name, doubt) => {
  const sent = { isTransfer: true, words: `转账-${name}` }
  expect(keptByThem(finder, partner)({ flow_type: 'expense', name, sent })).toBe(doubt)
})
