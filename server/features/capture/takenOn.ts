import { isMoment } from '../../core/dateQueries'

const taken = /(20\d{2}):(\d{2}):(\d{2}) \d{2}:\d{2}:\d{2}/g

/** The day of which a picture says "今天": many phones write it into the file. Others are as old as their sending. */
export function takenOn(exif: Buffer | undefined, sent: string): string {
  const days = Array.from((exif?.toString('latin1') ?? '').matchAll(taken), ([, ...parts]) =>
    parts.slice(0, 3).join('-'),
  )
  // Whoever has cut it later has changed the file on that day.
  const [first = sent] = days.filter(isMoment).toSorted()
  return first < sent ? first : sent
}
