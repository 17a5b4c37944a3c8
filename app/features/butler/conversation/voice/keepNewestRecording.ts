import { keepPhoneFile, removePhoneFolder } from '../../../../host/phoneFiles'

const folder = '/im/audio/record'

/** The phone has one recording at most, and none after one that was dropped. */
export async function keepNewestRecording(sound: Blob | null): Promise<void> {
  await removePhoneFolder(folder)
  if (sound) await keepPhoneFile(sound, `tm_${Date.now()}.aac`, folder)
}
