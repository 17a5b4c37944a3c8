import { LogLevel, type LogRecord, listenToLog } from '../core/log'
import { single } from '../core/single'
import { host } from './bridge'

/** Forwards what the app's named loggers write to the log of the phone. */
export class LogService {
  private readonly channel = 'mx_base_log'
  private isForwarding = false

  constructor() {
    listenToLog((record) => this.forward(record))
  }

  private forward({ level, logger, message }: LogRecord): void {
    // A line that the host can't take is dropped: what is logged about it would fail in the same way.
    if (level < LogLevel.info || this.isForwarding) return
    this.isForwarding = true
    host.invoke(this.channel, 'mxlogWithLevel', { msg: message, level, tag: logger }).catch(() => {})
    this.isForwarding = false
  }
}

export const logService = single(() => new LogService())
