import { PanelConnection } from '../panelChannel'

/** The panel's end of the line to the windows of its phone. */
export const panel = new PanelConnection()
