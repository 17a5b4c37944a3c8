import { beforeEach, expect, test, vi } from 'vitest'
import { appRouter } from '../../../core/router'
import { deviceStore } from '../../../core/stores'
import { albumChannelName } from '../../../host/album'
import { host } from '../../../host/bridge'
import { PermissionStatus, permissionsChannelName } from '../../../host/permissions'
import { answerCalls, answerUploads } from '../../../net/testing'
import { savePermissionState } from '../../../ui/permissions/permissionRecord'
import { photoPermissionForDevice } from '../../../ui/permissions/photoPermission'
import { chooseRemarkImages } from './chooseRemarkImages'
import { ImageRemarkViewModel } from './ImageRemarkViewModel'

vi.mock('../../../ui/photos/pictureFile', () => ({ scaledPicture: async (file: File) => file }))

const aPicture = (name: string) => ({ width: 1, height: 1, file: new File([], name) })
let upload: ReturnType<typeof answerUploads>

beforeEach(async () => {
  answerCalls({})
  upload = answerUploads()
  const { granted } = PermissionStatus
  host.provide(permissionsChannelName, { status: () => granted, request: () => granted })
  savePermissionState(deviceStore(), String(photoPermissionForDevice()), granted)
  host.provide(albumChannelName, { pick: () => [aPicture('1.png'), aPicture('2.png')] })
  host.provide('device', { systemBars() {} })
})

const failOnce = () => upload.mockReturnValueOnce({ clientError: { code: -1, message: '上传中断' } })

test('the first pictures of a bill are uploaded at once; one that fails is dropped', async () => {
  failOnce()
  expect(await chooseRemarkImages([])).toEqual(['http://files.test/2.png'])
})

test('the panel stays open until all pictures are uploaded, each of them once', async () => {
  const pop = vi.spyOn(appRouter(), 'popPageOf')
  const panel = new ImageRemarkViewModel(['http://files.test/0.png'])
  await panel.pickRemarkImages()
  expect(panel.hasRoom).toBe(false)
  failOnce()
  await panel.confirm()
  expect(pop).not.toHaveBeenCalled()
  expect(panel.uploadedImages).toEqual(['http://files.test/0.png', 'http://files.test/2.png'])
  await panel.confirm()
  expect(pop).toHaveBeenCalledWith(
    panel,
    [0, 1, 2].map((name) => `http://files.test/${name}.png`),
  )
  expect(upload.mock.calls.map(([{ file }]) => file.name)).toEqual(['1.png', '2.png', '1.png'])
})
