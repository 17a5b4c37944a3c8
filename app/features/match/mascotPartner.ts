import { getLogger } from '../../core/log'
import { apiPost } from '../../net/apiRequest'
import { showQueuedDialog } from '../../ui/dialogs/SmartDialogManager'
import { userService } from '../account/UserService'
import { showMatchConfirmDialog } from './MatchConfirmDialog'
import { onUserMatch } from './MatchConfirmVM'

/** As the dialog shows it, where a person would show the partner. */
export const mascot = { gender: 1, nickname: '小啾朵' }
export const mascotDays = 3

/**
 * The mascot becomes the partner of somebody who keeps the book alone. `byMascot` tells the listeners that the
 * person has asked for that.
 */
export async function bindTumoQuiely(byMascot = false): Promise<boolean> {
  if (userService().isMatched()) {
    getLogger('UserService').info('bindTumoQuiely: is matched')
    return false
  }
  if (!(await requestMascot())) return false
  await onUserMatch(byMascot)
  return true
}

/** The same, with the dialog in which the two come together. */
export async function bindVirtualPartner(byMascot = false): Promise<boolean> {
  if (!(await requestMascot())) return false
  const show = () => showMatchConfirmDialog(mascot, '', { autoStart: true, completeOnClose: false })
  await showQueuedDialog(show, { priority: 'high' })
  void onUserMatch(byMascot)
  return true
}

async function requestMascot(): Promise<boolean> {
  return (await apiPost('/api/match/virtual', { days: mascotDays })).isSuccess
}
