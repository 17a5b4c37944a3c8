import { join } from 'node:path'
import Sqlite from 'better-sqlite3'
import {
  CompiledQuery,
  type DatabaseConnection,
  Kysely,
  type SqliteDatabase,
  SqliteDialect,
  type SqliteDialectConfig,
  SqliteDriver,
  type SqliteStatement,
  type Transaction,
} from 'kysely'
import { openDataFolder } from './dataFolder'
import { migrate } from './migrate'
import * as firstBook from './migrations/0001-first-book'
import * as phoneReports from './migrations/0002-phone-reports'
import * as waysToSignIn from './migrations/0004-ways-to-sign-in'
import * as pairingsEnd from './migrations/0005-pairings-end'
import * as talkAboutBills from './migrations/0006-talk-about-bills'
import * as scheduledBills from './migrations/0007-scheduled-bills'
import * as signInsWait from './migrations/0008-sign-ins-wait'
import * as callsCountOnce from './migrations/0009-calls-count-once'
import * as avatarsWithoutServer from './migrations/0010-avatars-without-server'
import * as codesOfAPhone from './migrations/0011-codes-of-a-phone'
import * as categoriesOfABook from './migrations/0012-categories-of-a-book'
import * as assets from './migrations/0013-assets'
import * as budgets from './migrations/0014-budgets'
import * as homePages from './migrations/0015-home-pages'
import * as monthlyReports from './migrations/0016-monthly-reports'
import * as notifySettings from './migrations/0018-notify-settings'
import * as noticesOfAllKinds from './migrations/0019-notices-of-all-kinds'
import * as rewards from './migrations/0022-rewards'
import * as cashPool from './migrations/0023-cash-pool'
import * as rewardTasks from './migrations/0024-reward-tasks'
import * as savingsPlans from './migrations/0026-savings-plans'
import * as vaults from './migrations/0027-vaults'
import * as wishes from './migrations/0028-wishes'
import * as habitChallenge from './migrations/0029-habit-challenge'
import * as goals from './migrations/0030-goals'
import * as dailyTasks from './migrations/0031-daily-tasks'
import * as billsInBulk from './migrations/0032-bills-in-bulk'
import * as screenshots from './migrations/0034-screenshots'
import * as butler from './migrations/0038-butler'
import * as chat from './migrations/0040-chat'
import * as cards from './migrations/0041-cards'
import * as journal from './migrations/0042-journal'
import * as feedback from './migrations/0043-feedback'
import * as butlerWrites from './migrations/0044-butler-writes'
import * as widgets from './migrations/0047-widgets'
import * as codesOfLostAnswers from './migrations/0069-codes-of-lost-answers'
import * as noticesOfComments from './migrations/0070-notices-of-comments'
import * as sidesOfATransfer from './migrations/0071-sides-of-a-transfer'
import * as attemptsHaveSizes from './migrations/0072-attempts-have-sizes'
import * as idsOfCallers from './migrations/0073-ids-of-callers'
import * as whoHasBroughtIt from './migrations/0074-who-has-brought-it'
import * as copiesKnow from './migrations/0075-copies-know-where-they-come-from'
import * as billsFromBefore from './migrations/0076-bills-from-before'
import * as closedAccounts from './migrations/0080-closed-accounts'
import * as attemptsAreSummed from './migrations/0081-attempts-are-summed'
import * as unreadAnswers from './migrations/0085-unread-answers'
import * as reportsOfAUser from './migrations/0086-reports-of-a-user'
import * as matchCodesEnd from './migrations/0090-match-codes-end'
import * as kindsOfPushes from './migrations/0091-kinds-of-pushes'
import * as onePauseForVideos from './migrations/0093-one-pause-for-videos'
import * as ownRowsAreFound from './migrations/0100-own-rows-are-found'
import * as copiesOfBills from './migrations/0101-copies-of-bills'
import * as changesOfPlans from './migrations/0105-changes-of-plans'
import * as missedSavings from './migrations/0106-missed-savings'
import * as dayOfQuestion from './migrations/0115-day-of-a-question'
import * as paymentsAreFound from './migrations/0130-payments-are-found'
import * as leftOutOfScreenshots from './migrations/0160-left-out-of-screenshots'
import * as numbersNobodyGets from './migrations/0166-numbers-nobody-gets'
import * as commonCategoriesAreFound from './migrations/0197-common-categories-are-found'
import * as booksWithoutReaders from './migrations/0198-books-without-readers'
import * as whatPushesTellOf from './migrations/0200-what-pushes-tell-of'
import * as payees from './migrations/0201-payees'
import * as clocksOfPhones from './migrations/0202-clocks-of-phones'
import * as endsOfMatches from './migrations/0203-ends-of-matches'
import * as daysOfTheChat from './migrations/0204-days-of-the-chat'
import * as notesStay from './migrations/0205-notes-stay-where-they-are'
import * as othersRowsArePassedBy from './migrations/0206-others-rows-are-passed-by'
import * as authorsOfACategory from './migrations/0207-authors-of-a-category'
import * as booksInArrival from './migrations/0208-books-in-arrival'
import * as vaultsAreSummedUp from './migrations/0209-vaults-are-summed-up'
import * as lookedAtAgain from './migrations/0210-closed-accounts-are-looked-at-again'
import * as newestCardsFollow from './migrations/0211-newest-cards-follow'
import * as offeredToWhom from './migrations/0212-offered-to-whom'
import * as ownCategoriesStay from './migrations/0213-own-categories-stay'
import * as categoriesAreSummedUp from './migrations/0214-categories-are-summed-up'
import * as monthsAreRead from './migrations/0215-months-are-read-from-the-index'
import * as reportsOfNobody from './migrations/0216-reports-of-nobody'
import * as savingsAreSummedUp from './migrations/0217-savings-are-summed-up'
import * as savingsOnTheirWay from './migrations/0218-savings-on-their-way'
import * as knownByTheirGoal from './migrations/0219-known-by-their-goal'
import type { Schema } from './schema'
import { WaitingPages } from './WaitingPages'

export type Database = Kysely<Schema>
/** Inside a transaction only this may be used: the database itself waits for its end, for ever. */
export type Change = Transaction<Schema>

/** In their order. A migration that has run anywhere never changes again. */
const migrations = {
  '0001-first-book': firstBook,
  '0002-phone-reports': phoneReports,
  '0004-ways-to-sign-in': waysToSignIn,
  '0005-pairings-end': pairingsEnd,
  '0006-talk-about-bills': talkAboutBills,
  '0007-scheduled-bills': scheduledBills,
  '0008-sign-ins-wait': signInsWait,
  '0009-calls-count-once': callsCountOnce,
  '0010-avatars-without-server': avatarsWithoutServer,
  '0011-codes-of-a-phone': codesOfAPhone,
  '0012-categories-of-a-book': categoriesOfABook,
  '0013-assets': assets,
  '0014-budgets': budgets,
  '0015-home-pages': homePages,
  '0016-monthly-reports': monthlyReports,
  '0018-notify-settings': notifySettings,
  '0019-notices-of-all-kinds': noticesOfAllKinds,
  '0022-rewards': rewards,
  '0023-cash-pool': cashPool,
  '0024-reward-tasks': rewardTasks,
  '0026-savings-plans': savingsPlans,
  '0027-vaults': vaults,
  '0028-wishes': wishes,
  '0029-habit-challenge': habitChallenge,
  '0030-goals': goals,
  '0031-daily-tasks': dailyTasks,
  '0032-bills-in-bulk': billsInBulk,
  '0034-screenshots': screenshots,
  '0038-butler': butler,
  '0040-chat': chat,
  '0041-cards': cards,
  '0042-journal': journal,
  '0043-feedback': feedback,
  '0044-butler-writes': butlerWrites,
  '0047-widgets': widgets,
  '0069-codes-of-lost-answers': codesOfLostAnswers,
  '0070-notices-of-comments': noticesOfComments,
  '0071-sides-of-a-transfer': sidesOfATransfer,
  '0072-attempts-have-sizes': attemptsHaveSizes,
  '0073-ids-of-callers': idsOfCallers,
  '0074-who-has-brought-it': whoHasBroughtIt,
  '0075-copies-know-where-they-come-from': copiesKnow,
  '0076-bills-from-before': billsFromBefore,
  '0080-closed-accounts': closedAccounts,
  '0081-attempts-are-summed': attemptsAreSummed,
  '0085-unread-answers': unreadAnswers,
  '0086-reports-of-a-user': reportsOfAUser,
  '0090-match-codes-end': matchCodesEnd,
  '0091-kinds-of-pushes': kindsOfPushes,
  '0093-one-pause-for-videos': onePauseForVideos,
  '0100-own-rows-are-found': ownRowsAreFound,
  '0101-copies-of-bills': copiesOfBills,
  '0105-changes-of-plans': changesOfPlans,
  '0106-missed-savings': missedSavings,
  '0115-day-of-a-question': dayOfQuestion,
  '0130-payments-are-found': paymentsAreFound,
  '0160-left-out-of-screenshots': leftOutOfScreenshots,
  '0166-numbers-nobody-gets': numbersNobodyGets,
  '0197-common-categories-are-found': commonCategoriesAreFound,
  '0198-books-without-readers': booksWithoutReaders,
  '0200-what-pushes-tell-of': whatPushesTellOf,
  '0201-payees': payees,
  '0202-clocks-of-phones': clocksOfPhones,
  '0203-ends-of-matches': endsOfMatches,
  '0204-days-of-the-chat': daysOfTheChat,
  '0205-notes-stay-where-they-are': notesStay,
  '0206-others-rows-are-passed-by': othersRowsArePassedBy,
  '0207-authors-of-a-category': authorsOfACategory,
  '0208-books-in-arrival': booksInArrival,
  '0209-vaults-are-summed-up': vaultsAreSummedUp,
  '0210-closed-accounts-are-looked-at-again': lookedAtAgain,
  '0211-newest-cards-follow': newestCardsFollow,
  '0212-offered-to-whom': offeredToWhom,
  '0213-own-categories-stay': ownCategoriesStay,
  '0214-categories-are-summed-up': categoriesAreSummedUp,
  '0215-months-are-read-from-the-index': monthsAreRead,
  '0216-reports-of-nobody': reportsOfNobody,
  '0217-savings-are-summed-up': savingsAreSummedUp,
  '0218-savings-on-their-way': savingsOnTheirWay,
  '0219-known-by-their-goal': knownByTheirGoal,
}

/** Server and commands write to one book: whoever reads before writing fails if another has written in between. */
class WritingDriver extends SqliteDriver {
  private pause: Promise<unknown> | undefined

  constructor(
    config: SqliteDialectConfig,
    private readonly waitingPages: WaitingPages,
  ) {
    super(config)
  }

  override async beginTransaction(connection: DatabaseConnection): Promise<void> {
    await connection.executeQuery(CompiledQuery.raw('begin immediate'))
  }

  override async commitTransaction(connection: DatabaseConnection): Promise<void> {
    await super.commitTransaction(connection)
    this.pause = this.waitingPages.afterChange()
  }

  override async releaseConnection(): Promise<void> {
    const { pause } = this
    this.pause = undefined
    await super.releaseConnection()
    await pause
  }
}

class BookDialect extends SqliteDialect {
  constructor(
    private readonly config: SqliteDialectConfig,
    private readonly waitingPages: WaitingPages,
  ) {
    super(config)
  }

  override createDriver(): SqliteDriver {
    return new WritingDriver(this.config, this.waitingPages)
  }
}

/** Lists of any length make ever new queries. */
const mostStatements = 1000
/** Characters. What writes many rows at once is longer, and would hold up to a megabyte. */
const longestKept = 2000

/** To read a query takes longer than most answers to it. */
function withKeptStatements(sqlite: Sqlite.Database): SqliteDatabase {
  const statements = new Map<string, SqliteStatement>()
  return {
    close: () => sqlite.close(),
    get inTransaction() {
      return sqlite.inTransaction
    },
    prepare(text) {
      if (text.length > longestKept) return sqlite.prepare(text)
      const statement = statements.get(text) ?? sqlite.prepare(text)
      if (statements.size >= mostStatements) statements.clear()
      statements.set(text, statement)
      return statement
    },
  }
}

/** Opens the book, brings older data up to date, and makes it when there is none. `null` keeps it in memory. */
export async function openDatabase(folder: string | null): Promise<Database> {
  if (folder) openDataFolder(folder)
  const sqlite = new Sqlite(folder ? join(folder, 'book.db') : ':memory:')
  sqlite.pragma('journal_mode = WAL')
  // While somebody copies the book, all that is written waits beside it: without this (bytes) its room would never be free again.
  sqlite.pragma(`journal_size_limit = ${100 * 1024 * 1024}`)
  // What was confirmed survives even a power cut.
  sqlite.pragma('synchronous = FULL')
  sqlite.pragma('foreign_keys = ON')
  // The largest command writes two years of bills at once.
  sqlite.pragma('busy_timeout = 20000')
  // SQLite's own `lower` knows only the letters a to z.
  sqlite.function('lower_case', { deterministic: true }, (text) => String(text).toLowerCase())
  const config = { database: withKeptStatements(sqlite) }
  const db = new Kysely<Schema>({ dialect: new BookDialect(config, new WaitingPages(sqlite)) })
  await migrate(db, migrations)
  return db
}
