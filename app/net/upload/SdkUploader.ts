import { host } from '../../host/bridge'
import type { TransferResult, Uploader } from './Uploader'

const channel = 'cos_sdk'

/** Android and iOS: the storage's own kit does the transfer. */
export const sdkUploader: Uploader = {
  texts: { notStarted: '上传失败: ', failed: '上传失败', refused: '不是ohos' },
  async setUp({ region, uploadHost, credentials }) {
    host.handle(channel, credentials)
    await host.invoke(channel, 'register', { region, uploadHost })
  },
  transfer: ({ bucket, region }, key, file) =>
    host.invoke<TransferResult>(channel, 'upload', { bucket, region, key, file }),
}
