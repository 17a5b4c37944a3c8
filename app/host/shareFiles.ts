import { host } from './bridge'

export const fileShareChannelName = 'share_files'

/** The part of the screen from which a tablet opens the sheet, in design points. */
interface Origin {
  x: number
  y: number
  width: number
  height: number
}

/** Hands files of the phone to another app. Fails when the share sheet can't be opened; closing it is no failure. */
export function shareFiles(paths: readonly string[], origin: Origin): Promise<'shared' | 'dismissed'> {
  return host.invoke(fileShareChannelName, 'share', { paths, origin })
}
