import { beforeEach, expect, test, vi } from 'vitest'
import { listenToLog } from '../core/log'
import { StoreBox, setStoreValue } from '../core/StoreBox'
import { host } from '../host/bridge'
import { answerCalls } from './testing'
import { fetchCosCredentials } from './upload/cosCredentials'
import { FileType } from './upload/FileType'
import type { TransferResult } from './upload/Uploader'
import { initUploader, type UploadOptions, uploadFile } from './uploadFile'

const png = Uint8Array.of(0x89, 0x50, 0x4e, 0x47)
const stored = (key: string): TransferResult => ({
  stored: { accessUrl: `https://bucket.test/files/${key}`, eTag: '1' },
})
let transfer = vi.fn<(upload: { key: string }) => TransferResult>()

beforeEach(() => {
  transfer = vi.fn(({ key }) => stored(key))
  host.provide('cos_sdk', { register: () => {}, cancel: () => {}, upload: transfer })
})

const setUp = (region = 'here') =>
  initUploader({
    biz: 'abc',
    bucket: 'fenmo',
    region,
    accessBase: 'http://anna.test',
    uploadHost: 'anna.test',
    userId: () => '42',
    credentials: fetchCosCredentials,
  })

/** A file of a size that nobody has to hold in memory. */
function aPicture(size: number): File {
  const file = new File([png], 'a.png')
  Object.defineProperty(file, 'size', { value: size })
  return file
}

const random = '\\d{13}_[0-9a-f]{32}'

test.each<[string, BlobPart, UploadOptions, string]>([
  ['photo.JPG', '', {}, `abc/image/42/${random}\\.JPG`],
  ['scan', png, { subDirectory: 'avatar' }, `abc/image/avatar/42/${random}\\.png`],
  ['notes.xyz', '', { kind: FileType.other }, `abc/other/42/${random}\\.xyz`],
  ['x.png', '', { pathBuilder: () => 'a/b.jpeg' }, 'a/b\\.png'],
  ['x.png', '', { pathBuilder: () => 'a.d/b' }, 'a\\.d/b\\.png'],
])('%s gets its place in the storage', async (name, content, options, key) => {
  setUp()
  const { url } = await uploadFile(new File([content], name), options)
  expect(url).toMatch(new RegExp(`^http://anna\\.test/files/${key}$`))
})

test('an upload always ends, with words for the person', async () => {
  const errorOf = async (file: File) => (await uploadFile(file)).error
  const picture = new File([png], 'a.png')
  expect(await errorOf(picture)).toContain('上传失败: ')
  setUp()
  expect(await errorOf(new File(['?'], 'unknown'))).toBe('不支持该文件类型的上传')
  expect(await errorOf(aPicture(52_428_800))).toBeNull()
  expect(await errorOf(aPicture(52_428_801))).toBe('上传文件大小超过最大限制')

  const unreadable = new File([png], 'a.png')
  unreadable.slice = () => {
    throw new Error('the file is gone')
  }
  expect(await errorOf(unreadable)).toBe('上传失败: Error: the file is gone')

  const ends: [TransferResult, string][] = [
    [
      { serviceError: { status: 403, errorCode: 'SignatureDoesNotMatch' } },
      '客户端计算的签名与 COS 服务端计算的签名不一致',
    ],
    [{ serviceError: { status: 400, errorCode: 'AccessDenied' } }, '未知错误'],
    [{ clientError: { code: -1, message: '网络连接中断' } }, '网络连接中断'],
    [{}, '上传失败'],
    [{ stored: { accessUrl: '', eTag: '' } }, '上传失败'],
  ]
  for (const [result, text] of ends) {
    transfer.mockReturnValue(result)
    expect(await errorOf(picture)).toBe(text)
  }
  transfer.mockImplementation(() => {
    throw new Error('no manager')
  })
  expect(await errorOf(picture)).toBe('上传失败: Error: no manager')
})

test('HarmonyOS calls back when its own transfer has ended', async () => {
  setStoreValue('ohos', 'os', new StoreBox('device_info'))
  answerCalls({
    'GET /file/token/tencent': { secret_id: 'id', secret_key: 'key', token: 't', expired_time: 9 },
  })
  let exception: object | null = null
  host.provide('files', { write: () => {}, remove: () => {} })
  host.provide('mx_upload', {
    getInit: () => 'ok',
    async upload(text: string) {
      const { cosPath, resultCallbackKey, progressCallbackKey } = JSON.parse(text)
      await host.call('mx_upload', 'onProgress', { key: progressCallbackKey, complete: 1, totalSize: 2 })
      expect(JSON.parse(String(await host.call('mx_upload', 'getTemporaryCredentials')))).toEqual({
        tmpSecretId: 'id',
        tmpSecretKey: 'key',
        sessionToken: 't',
        startTime: null,
        expiredTime: 9,
      })
      const key = String(resultCallbackKey)
      setTimeout(() =>
        exception
          ? host.call('mx_upload', 'onFail', { key, exception })
          : host.call('mx_upload', 'onSuccess', { key, header: {}, result: stored(cosPath).stored }),
      )
      return 'task'
    },
  })
  setUp()
  const picture = new File([png], 'a.png')
  const lines: string[] = []
  const endLog = listenToLog(({ message }) => lines.push(message))
  expect((await uploadFile(picture)).url).toContain('http://anna.test/files/abc/image/42/')
  endLog()
  expect(lines).toContain('上传进度: 1/2')
  exception = { type: 'Service', code: 403, errorCode: 'InvalidAccessKeyId' }
  expect((await uploadFile(picture)).error).toBe('ohos上传失败:SecretID 不存在')
  exception = { type: 'Service' }
  expect((await uploadFile(picture)).error).toBe('ohos上传失败:ohos 上传失败')
  const state = { key: 1, state: 'LOST' }
  await expect(host.call('mx_upload', 'onStateChanged', state)).rejects.toThrow('No enum value')
  await expect(host.call('mx_upload', 'unheard')).rejects.toThrow(
    'No implementation found for method unheard',
  )
})
