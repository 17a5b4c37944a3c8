import { host } from './bridge'

export const filePickerChannelName = 'file_picker'

/** Where the file lies that the person has picked, by its path on the phone; null when they went back. */
export const pickFile = (extensions: string[]) =>
  host.invoke<string | null>(filePickerChannelName, 'pick', extensions)
