import { formatDate, minutePattern, parseLocalDateTime, secondPattern } from '../../shared/dates'

/** As the database keeps moments: in the server's time. */
export const momentText = (time: Date | number) => formatDate(new Date(time), secondPattern)

export const now = () => momentText(Date.now())

export const today = () => formatDate(new Date())

/** For the app: a phone elsewhere shows its own time. */
export const shownMoment = (at: string) => parseLocalDateTime(at)?.toISOString() ?? at

const minutesOf = (minute: string) => Date.parse(`${minute.replace(' ', 'T')}Z`) / 60_000

/** By so many minutes a phone's clock is ahead of this one. Zones differ by quarters of an hour, clocks by less. */
export const clockAhead = (phoneTime: string) =>
  Math.round((minutesOf(phoneTime) - minutesOf(formatDate(new Date(), minutePattern))) / 15) * 15

/** What a clock shows that is so many minutes ahead: both such as "2027-01-31 07:05". */
export const minuteThere = (minute: string, ahead: number) =>
  new Date((minutesOf(minute) + ahead) * 60_000).toISOString().slice(0, 16).replace('T', ' ')
