import { generateCompactUuid } from '../../../shared/records/message'
import { host } from '../../host/bridge'
import { logProgress, logState, storageSettings, type TransferResult, type Uploader } from './Uploader'

const channel = 'cos_sdk'

/** Android and iOS: the storage's own kit does the transfer. */
export const sdkUploader: Uploader = {
  texts: { notStarted: '上传失败: ', failed: '上传失败', refused: '' },
  async setUp(config) {
    host.handle(channel, (method, news) => {
      if (method === 'credentials') return config.credentials()
      const { state, complete, totalSize } = news as Record<string, unknown>
      if (method === 'onStateChanged') logState(state)
      if (method === 'onProgress') logProgress(complete, totalSize)
    })
    await host.invoke(channel, 'register', { region: config.region, ...storageSettings(config) })
  },
  async transfer({ bucket, region }, key, file) {
    const task = generateCompactUuid()
    try {
      return await host.invoke<TransferResult>(channel, 'upload', { task, bucket, region, key, file })
    } catch (error) {
      const wasRunning = await host.invoke<boolean>(channel, 'cancel', task)
      if (!wasRunning) console.debug('_transferTask is null')
      throw error
    }
  },
}
