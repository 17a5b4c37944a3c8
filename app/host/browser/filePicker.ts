import type { ChannelMethods } from '../bridge'
import { keepPhoneFile } from '../phoneFiles'
import { chooseFiles } from './chooseFiles'

export const filePickerChannel: ChannelMethods = {
  async pick(extensions: string[]) {
    const [file] = await chooseFiles(extensions.map((extension) => `.${extension}`).join(','))
    return file ? keepPhoneFile(file, file.name) : null
  },
}
