import { isJsonObject } from '../../shared/json'
import { getLogger, LogLevel, type LogRecord, listenToLog, maskSecrets } from '../core/log'
import { lookupService } from '../core/serviceRegistry'
import { single } from '../core/single'
import { AppIdentity } from './AppIdentity'
import { host } from './bridge'

/** Tells the people who run the app that logs have arrived. */
export interface LogUploadNotice {
  userIdText: string
  reason: string
  mentionUserIds: string[]
}

const channel = 'mx_base_log'
const levels: readonly number[] = Object.values(LogLevel)

/** Forwards what the app's named loggers write to the log of the phone, and has the phone upload it. */
export class LogService {
  private readonly pendingUploads = new Map<string, (isSent: boolean) => void>()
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

  /** How an upload ended whose result the phone tells later. One that takes too long has failed. */
  resultOfUpload(uploadId: string, longest: number): Promise<boolean> {
    return new Promise((resolve) => {
      const end = (isSent: boolean) => {
        clearTimeout(timer)
        this.pendingUploads.delete(uploadId)
        resolve(isSent)
      }
      const timer = setTimeout(() => end(false), longest)
      this.pendingUploads.set(uploadId, end)
    })
  }

  /** What was written so far is about somebody who has left. Never fails: a sign-out goes on. */
  async startNewLog(): Promise<void> {
    await host
      .invoke(channel, 'clearLog')
      .catch((error) => getLogger('AppLog').warning(`the old log stays: ${error}`))
  }

  private async postLogUploadNotice(notice: LogUploadNotice): Promise<void> {
    await host
      .invoke(channel, 'postNotice', noticeMessage(notice))
      .catch(({ message }) => this.writeNativeLog(LogLevel.info, `捞取日志机器人通知失败: ${message}`))
  }

  private ensureLogSetup(): Promise<unknown> {
    this.setup ??= this.setUp()
    return this.setup
  }

  private setUp(): Promise<unknown> {
    const identity = lookupService(AppIdentity)
    host.handle(channel, (method, argument) => {
      if (!isJsonObject(argument)) return
      const { tag, level, msg, uploadId, success } = argument
      if (method === 'logLevel') {
        const known = levels.find((one) => one === level) ?? LogLevel.info
        identity.nativeLogListener(String(tag ?? 'unknownTag'), known, String(msg))
      } else if (method === 'uploadLogResult') {
        this.pendingUploads.get(String(uploadId))?.(success === true)
      }
    })
    const { deviceId: deviceID, biz, iosAppGroup } = identity
    return host.invoke(channel, 'setup_mxlog', { deviceID, biz, iosAppGroup })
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
function noticeMessage({ userIdText, reason, mentionUserIds }: LogUploadNotice) {
  const mentions = mentionUserIds.map((id) => `<at user_id="${id}"></at>`).join('')
  const why = reason && `\n捞取日志原因: ${reason}`
  return {
    msg_type: 'text',
    content: { text: `用户：${userIdText} 的日志上传了，请${mentions}及时查看~ ${why}` },
    ...(mentionUserIds.length > 0 && { mention: { user_ids: mentionUserIds } }),
  }
}

export const logService = single(() => new LogService())
