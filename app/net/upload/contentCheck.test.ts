import { expect, test } from 'vitest'
import { listenToLog } from '../../core/log'
import { host } from '../../host/bridge'
import { answerCalls } from '../testing'
import { isAcceptableImage } from './contentCheck'

const credentials = { secret_id: 'id', secret_key: 'key', token: 'pass', start_time: 1, expired_time: 2 }

test.each([
  [{ score: 90 }, true],
  [{ score: 91 }, false],
  [{}, true],
  ['busy', false],
])('a picture that is judged %j is acceptable: %s', async (judgement, isAcceptable) => {
  answerCalls({ 'GET /file/token/tencent': credentials })
  const asked: unknown[] = []
  const lines: string[] = []
  const endLog = listenToLog(({ message }) => lines.push(message))
  host.provide('mx_upload', {
    'upload:start_check': (request: unknown) => {
      asked.push(request)
      return judgement
    },
  })
  const key = 'fenmo/image/avatar/1/a.png'
  for (const address of [`http://pocket.test/${key}`, key])
    expect(await isAcceptableImage(address)).toBe(isAcceptable)
  endLog()
  expect(asked).toMatchObject(Array(2).fill({ data: key, secretKey: 'key', expiredTime: 2 }))
  expect(lines.join()).not.toContain('pass')
})
