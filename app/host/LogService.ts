import { LogLevel, type LogRecord, listenToLog, maskSecrets } from '../core/log'
import { manifestValue } from '../core/manifest'
import { getStoreValue } from '../core/StoreBox'
import { single } from '../core/single'
import { deviceInfoBox } from '../core/stores'
import { host } from './bridge'

/** Tells the people who run the app that logs have arrived. */
export interface LogUploadNotice {
  userIdText: string
  reason: string
  mentionUserIds: string[]
}

const channel = 'mx_base_log'

/** Forwards what the app's named loggers write to the log of the phone, and has the phone upload it. */
export class LogService {
  private isForwarding = false
  private setup: Promise<unknown> | null = null

  constructor() {
    listenToLog((record) => this.forward(record))
  }

  async writeNativeLog(level: number, message: string): Promise<void> {
    await this.ensureLogSetup()
    await host.invoke(channel, 'mxlogWithLevel', { msg: maskSecrets(message), level })
  }

  /** Fails when the server doesn't get them. */
  async uploadLogs(parameters: Record<string, unknown>, notice?: LogUploadNotice): Promise<void> {
    await this.ensureLogSetup()
    await host.invoke(channel, 'uploadLog', { ...parameters, needAsyncResult: false })
    if (notice) void this.postLogUploadNotice(notice)
  }

  private async postLogUploadNotice(notice: LogUploadNotice): Promise<void> {
    await host
      .invoke(channel, 'postNotice', noticeMessage(notice))
      .catch((error) => this.writeNativeLog(LogLevel.info, `捞取日志机器人通知失败: ${error}`))
  }

  private ensureLogSetup(): Promise<unknown> {
    const deviceID = getStoreValue('', 'deviceid', deviceInfoBox())
    this.setup ??= host.invoke(channel, 'setup_mxlog', { deviceID, biz: manifestValue('biz') })
    return this.setup
  }

  private forward({ level, logger, message }: LogRecord): void {
    // A line that the host can't take is dropped: what is logged about it would fail in the same way.
    if (level < LogLevel.info || this.isForwarding) return
    this.isForwarding = true
    host.invoke(channel, 'mxlogWithLevel', { msg: message, level, tag: logger }).catch(() => {})
    this.isForwarding = false
  }
}

/** As the chat bot takes it. */
export function noticeMessage({ userIdText, reason, mentionUserIds }: LogUploadNotice) {
  const mentions = mentionUserIds.map((id) => `<at user_id="${id}"></at>`).join('')
  const why = reason && `\n捞取日志原因: ${reason}`
  return {
    msg_type: 'text',
    content: { text: `用户：${userIdText} 的日志上传了，请${mentions}及时查看~ ${why}` },
    ...(mentionUserIds.length > 0 && { mention: { user_ids: mentionUserIds } }),
  }
}

export const logService = single(() => new LogService())
