import type { ButtonHTMLAttributes } from 'react'
import { TapGuard } from '../../../ui/TapGuard'
import { runWhenMatched } from '../../match/openPartnerMatch'
import { type JournalCheckIn, startJournalCheckIn } from './openJournalCheckIn'

interface Props extends Omit<ButtonHTMLAttributes<HTMLButtonElement>, 'onClick'> {
  /** Looked up with the tap: the day's status may have changed since the page was drawn. */
  checkIn(): JournalCheckIn
}

/** Leads to somebody's own wallet status of a day. */
export function JournalCheckInTap({ checkIn, ...button }: Props) {
  return <TapGuard {...button} onTap={() => runWhenMatched(() => startJournalCheckIn(checkIn()))} />
}
