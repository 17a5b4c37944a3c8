import { addDays } from '../../../shared/dates'
import { isMoment } from '../../core/dateQueries'

const taken = /(20\d{2}):(\d{2}):(\d{2}) \d{2}:\d{2}:\d{2}/g

/**
 * The day of which a picture says "今天": many phones write it into the file. Others are as old as their sending, but
 * "今天 19:44" in one that was sent at 13:09 was the day before.
 */
export function takenOn(exif: Buffer | undefined, sent: string, texts: string[] = []): string {
  const [day = '', time = ''] = sent.split(' ')
  const days = Array.from((exif?.toString('latin1') ?? '').matchAll(taken), ([, ...parts]) =>
    parts.slice(0, 3).join('-'),
  )
  // Whoever has cut it later has changed the file on that day.
  const [first = day] = days.filter(isMoment).toSorted()
  if (first < day) return first
  const isOlder = texts.some((text) => {
    const [, hour, minute] = /^今天\s?(\d{2})[:：](\d{2})$/.exec(text) ?? []
    return time && hour && `${hour}:${minute}` > time
  })
  return isOlder ? addDays(day, -1) : day
}
