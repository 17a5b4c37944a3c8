import { sql } from 'kysely'
import { daysBetween, daysFrom, daysInMonth } from '../../../shared/dates'
import { usualReminder } from '../../../shared/records/notifySettings'
import { bookOf } from '../../core/book'
import type { Database } from '../../core/database'
import type { Due } from '../../core/everyMinute'
import { minuteThere } from '../../core/moments'
import { openChallenges } from '../challenge/store'
import { push } from './push'
import { markReminded, remindedOn } from './remindedDays'
import { notify } from './store'

const birthdaysAt = '09:00'
const birthdayAhead = 7
const challengeAt = '20:00'

/**
 * Sends the daily reminders, the birthdays and the open days of challenges that are due by a minute such as
 * "2027-01-31 07:05", once a day each. Reminders and birthdays go by the clocks of the phones, and what earns something by
 * this one.
 */
export async function remind(due: Due): Promise<void> {
  await remindOfBook(due)
  await remindOfBirthdays(due)
  if (due.now.slice(11) >= challengeAt) await remindOfChallenges(due)
}

const partnerOfReminder = sql`(select other.user_id from pair_member own
  join pair_member other on other.pair_id = own.pair_id and other.user_id != own.user_id
  where own.user_id = notify_settings.user_id and own.ended_at is null)`

/** Those that whoever has set them hears now, or the partner. */
function dailyReminders(db: Database, now: string, whom: 'daily' | 'partner') {
  const person = whom === 'daily' ? sql`notify_settings.user_id` : partnerOfReminder
  const day = sql<string>`date(${now}, person.clock_ahead || ' minutes')`
  const dueAt = sql<string>`strftime('%Y-%m-%d %H:%M', ${day} || ' ' || remind_at, -person.clock_ahead || ' minutes')`
  return db
    .selectFrom('notify_settings')
    .innerJoin('user as person', (join) => join.on('person.id', '=', sql<number>`${person}`))
    .innerJoin('user as writer', 'writer.id', 'notify_settings.user_id')
    .selectAll('notify_settings')
    .select(['person.id as person_id', 'writer.nickname as writer', day.as('day')])
    .where('enable', '=', 1)
    .where('remind', '=', 1)
    .where(dueAt, '<=', now)
    .where(dueAt, '>', sql<string>`reminded_until`)
    .where(({ exists, not }) =>
      not(
        exists(remindedOn(db, whom, day).where('user_id', '=', sql.ref<number>('notify_settings.user_id'))),
      ),
    )
    .orderBy('notify_settings.user_id')
}

async function remindOfBook({ db, now, one }: Due): Promise<void> {
  /** By default each partner reminds both. */
  const sent = new Set<string>()
  for (const whom of ['daily', 'partner'] as const)
    for (const { user_id } of await dailyReminders(db, now, whom).execute())
      await one(`user ${user_id}`, async (change) => {
        const reminder = await dailyReminders(change, now, whom)
          .where('notify_settings.user_id', '=', user_id)
          .executeTakeFirst()
        if (!reminder || !(await markReminded(change, { user_id, kind: whom, day: reminder.day }))) return
        const { person_id, remind_user_id, remind_at, remind_text, writer } = reminder
        const { partner } = await bookOf(change, user_id)
        // It may still name a former partner.
        const isForOne = [user_id, partner?.id].includes(remind_user_id ?? 0)
        const text = remind_text || usualReminder
        const what = JSON.stringify([person_id, remind_at, text])
        if ((isForOne && person_id !== remind_user_id) || sent.has(what)) return
        sent.add(what)
        // Nobody takes the partner's words for those of the app.
        const title = remind_text && person_id !== user_id ? `搭子${writer}提醒你` : '记账提醒'
        await push(change, person_id, 'daily', { title, text, route: '/home' })
      })
}

/** Once a year: whoever has the app open sees no push, and finds it among the notices. */
async function remindOfBirthdays({ db, now, one }: Due): Promise<void> {
  /** Nearer ones too: no server may have run on the seventh day before. Elsewhere it may be the day before or after. */
  const days = daysFrom(now.slice(0, 10), 1, birthdayAhead + 2)
  const birthday = sql<string>`substr(partner.birthday, 6)`
  const people = await db
    .selectFrom('notify_settings')
    .innerJoin('pair_member as own', 'own.user_id', 'notify_settings.user_id')
    .innerJoin('pair_member as other', 'other.pair_id', 'own.pair_id')
    .innerJoin('user as partner', 'partner.id', 'other.user_id')
    .innerJoin('user as reader', 'reader.id', 'own.user_id')
    .select(['own.user_id', 'reader.clock_ahead', 'partner.nickname', birthday.as('birthday')])
    .where('notify_settings.enable', '=', 1)
    .where('notify_settings.birthday', '=', 1)
    .where('own.ended_at', 'is', null)
    .whereRef('other.user_id', '!=', 'own.user_id')
    .where(birthday, 'in', days.flatMap(birthdaysOn))
    .execute()
  for (const { user_id, clock_ahead, nickname, birthday } of people) {
    const comingDay = days.find((day) => birthdaysOn(day).includes(birthday)) ?? ''
    const [day = '', time = ''] = minuteThere(now, clock_ahead).split(' ')
    const daysLeft = daysBetween(day, comingDay)
    if (time < birthdaysAt || daysLeft < 1 || daysLeft > birthdayAhead) continue
    await one(`user ${user_id}`, async (change, tell) => {
      if (!(await markReminded(change, { user_id, kind: 'birthday', day: comingDay }))) return
      const title = '生日提醒'
      const text = `再过${daysLeft}天就是${nickname}的生日啦，准备个惊喜吧~`
      const route = '/mine/friendinfo'
      await push(change, user_id, 'birthday', { title, text, route })
      await notify(change, tell, { user_id, kind: 'system', title, content: text, route })
    })
  }
}

async function remindOfChallenges({ db, now, one }: Due): Promise<void> {
  const day = now.slice(0, 10)
  for (const { user_id } of await openChallenges(db, day).execute())
    await one(`user ${user_id}`, async (change) => {
      if (!(await openChallenges(change, day).where('user_id', '=', user_id).executeTakeFirst())) return
      await change
        .updateTable('habit_challenge')
        .set({ reminded_on: day })
        .where('user_id', '=', user_id)
        .execute()
      await push(change, user_id, 'check_in_challenge', {
        title: '打卡提醒',
        text: '今天的挑战还没有完成，来签到记一笔吧~',
        route: '/habit_challenge',
      })
    })
}

/** As month and day. Who was born on 29 February has the 28th in other years. */
function birthdaysOn(day: string): string[] {
  const [year, month] = day.split('-').map(Number)
  const isLastOfFebruary = day.endsWith('-02-28') && daysInMonth(year ?? 0, month ?? 0) === 28
  return isLastOfFebruary ? ['02-28', '02-29'] : [day.slice(5)]
}
