import { LogLevel, type LogRecord, listenToLog } from '../core/log'
import { single } from '../core/single'
import { host } from './bridge'

/** Forwards what the app's named loggers write to the log of the phone. */
export class LogService {
  private readonly channel = 'mx_base_log'

  constructor() {
    listenToLog((record) => this.forward(record))
  }

  private forward({ level, logger, message }: LogRecord): void {
    if (level < LogLevel.info) return
    // A line that the host can't take is dropped: an error here would be logged, and so fail again.
    host.invoke(this.channel, 'mxlogWithLevel', { msg: message, level, tag: logger }).catch(() => {})
  }
}

export const logService = single(() => new LogService())
