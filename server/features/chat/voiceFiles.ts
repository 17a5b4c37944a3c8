import { randomUUID } from 'node:crypto'
import { z } from 'zod'
import type { Call, Services } from '../../core/Api'
import { Refusal } from '../../core/Refusal'
import { billBody } from '../bill/billBody'
import { countUpload, storeObject } from '../file/store'

const megabyte = 1024 * 1024
const largestVoice = 10 * megabyte
/** ms; the app stops a little after a minute. */
const longestVoice = 65_000

const tooLong = '语音太长了，最多可以说60秒哦~'
/** Beside the recording a form holds little. */
export const spokenSize = { largestBody: largestVoice + 2000, tooLarge: tooLong }
const wrongVoice = '语音无法识别，请重新录制'
/** A form holds texts. */
const number = (text: unknown) => (typeof text === 'string' && text ? Number(text) : text)
const { lat, lng } = billBody.shape

export const spokenForm = z.object({
  file: z.instanceof(File, { error: wrongVoice }),
  duration: z.preprocess(number, z.int(wrongVoice).min(1, wrongVoice).max(longestVoice, tooLong)),
  lat: z.preprocess(number, lat),
  lng: z.preprocess(number, lng),
  /** What was said there, from a developer's phone. */
  words: z.string().max(1000).default(''),
})

/** How browsers record, with endings under which every one plays it. */
const endings: Record<string, string> = {
  'audio/mp4': 'mp4',
  'audio/webm': 'weba',
  'audio/ogg': 'oga',
  'audio/aac': 'aac',
}

/** Keeps a recording under an address that nobody can guess. Gives its key. */
export async function storeVoice(
  services: Pick<Services, 'db' | 'filesFolder'>,
  { caller, address }: Pick<Call<unknown, unknown>, 'caller' | 'address'>,
  file: File,
): Promise<string> {
  if (file.size > largestVoice) throw new Refusal(tooLong, 413)
  const ending = endings[file.type.split(';')[0] ?? '']
  if (!ending || file.size === 0) throw new Refusal(wrongVoice)
  await countUpload(
    services,
    { userId: caller.id, address },
    file.size,
    new Refusal('今天发送的语音太多了，明天再来吧~'),
  )
  const key = `voice/${caller.id}/${randomUUID()}.${ending}`
  await storeObject(services.filesFolder, key, file.stream() as Parameters<typeof storeObject>[2])
  return key
}
