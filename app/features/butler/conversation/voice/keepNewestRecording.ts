import { keepPhoneFile, removePhoneFolder } from '../../../../host/phoneFiles'

const folder = '/im/audio/record'

/** The phone has one recording at most, and none after one that was dropped. Gives its path. */
export async function keepNewestRecording(sound: Blob | null): Promise<string> {
  await removePhoneFolder(folder)
  return sound ? keepPhoneFile(sound, `tm_${Date.now()}.aac`, folder) : ''
}
