import { pushRoute } from '../features/home/navigation'
import type { PanelCommand, PanelConnection } from '../host/panelChannel'

/** What a person asks of the app in the host panel. */
export function followPanelCommands(panel: PanelConnection, systemBack: () => boolean): void {
  const run: { [Type in PanelCommand['type']]: (command: Extract<PanelCommand, { type: Type }>) => void } = {
    open: ({ location, extra }) => void pushRoute(location, extra),
    throwError: () => {
      throw new Error('thrown by the host panel')
    },
    systemBack: () => void systemBack(),
  }
  panel.onCommand((command) => run[command.type](command as never))
}
