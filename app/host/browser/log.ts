import { LogLevel } from '../../core/log'
import type { ChannelMethods } from '../bridge'
import type { PanelConnection } from '../panelChannel'

/** The log of the phone: the browser's console, and the panel. */
export function logChannel(panel: PanelConnection): ChannelMethods {
  return {
    mxlogWithLevel({ msg, level, tag = '' }: { msg: string; level: number; tag?: string }) {
      const write =
        level >= LogLevel.severe ? console.error : level >= LogLevel.warning ? console.warn : console.info
      write(`[${tag}] ${msg}`)
      panel.tell({ time: Date.now(), tag, message: msg, level })
    },
  }
}
