import { formatDate, parseLocalDateTime, secondPattern } from '../../shared/dates'

/** As the database keeps moments: in the server's time. */
export const momentText = (time: Date | number) => formatDate(new Date(time), secondPattern)

export const now = () => momentText(Date.now())

export const today = () => formatDate(new Date())

/** For the app: a phone elsewhere shows its own time. */
export const shownMoment = (at: string) => parseLocalDateTime(at)?.toISOString() ?? at
