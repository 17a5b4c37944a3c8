import type { Tell } from '../../core/Api'
import type { Book } from '../../core/book'
import type { Change } from '../../core/database'
import { today } from '../../core/moments'
import type { ButlerSettings } from '../../core/settingsFile/butlerSettings'
import { completeDailyTask } from '../assistant/dailyTasks'
import { countBill } from '../butler/store'
import { noteProgress } from '../challenge/store'

/** Somebody has entered a bill by hand, which tasks ask for. */
export async function countEnteredBill(
  change: Change,
  tell: Tell,
  book: Book,
  settings: ButlerSettings,
): Promise<void> {
  await completeDailyTask(change, book.userId, 'account')
  await noteProgress(change, book.userId, today(), { has_bill: 1 })
  await countBill(change, tell, book, settings)
}
