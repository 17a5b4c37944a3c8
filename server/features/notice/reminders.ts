import { sql } from 'kysely'
import { addDays, daysBetween, daysFrom, daysInMonth } from '../../../shared/dates'
import { usualReminder } from '../../../shared/records/notifySettings'
import { bookOf } from '../../core/book'
import type { Database } from '../../core/database'
import type { Due } from '../../core/everyMinute'
import { openChallenges } from '../challenge/store'
import { push } from './push'
import { markReminded, remindedOn } from './remindedDays'
import { notify } from './store'

const birthdaysAt = '09:00'
const birthdayAhead = 7
const challengeAt = '20:00'

/** Sends the daily reminders, the birthdays and the open days of challenges that are due by a minute such as "2027-01-31 07:05", once a day each. */
export async function remind(due: Due): Promise<void> {
  await remindOfBook(due)
  if (due.now.slice(11) >= birthdaysAt) await remindOfBirthdays(due)
  if (due.now.slice(11) >= challengeAt) await remindOfChallenges(due)
}

const dailyReminders = (db: Database, day: string, time: string) =>
  db
    .selectFrom('notify_settings')
    .selectAll()
    .where('enable', '=', 1)
    .where('remind', '=', 1)
    .where('remind_at', '<=', time)
    .where('user_id', 'not in', remindedOn(db, 'daily', day))
    .orderBy('user_id')

async function remindOfBook({ db, now, one }: Due): Promise<void> {
  const [day = '', time = ''] = now.split(' ')
  /** By default each partner reminds both. */
  const sent = new Set<string>()
  for (const { user_id, remind_at, reminded_until } of await dailyReminders(db, day, time).execute()) {
    if (`${day} ${remind_at}` <= reminded_until) continue
    await one(`user ${user_id}`, async (change) => {
      const reminder = await dailyReminders(change, day, time)
        .where('user_id', '=', user_id)
        .executeTakeFirst()
      if (!reminder || !(await markReminded(change, { user_id, kind: 'daily', day }))) return
      const { remind_user_id, remind_text } = reminder
      const { partner } = await bookOf(change, user_id)
      const both = [user_id, partner?.id]
      for (const person of both.includes(remind_user_id ?? 0) ? [remind_user_id] : both) {
        const text = remind_text || usualReminder
        const what = JSON.stringify([person, remind_at, text])
        if (!person || sent.has(what)) continue
        sent.add(what)
        await push(change, person, 'daily', { title: '记账提醒', text, route: '/home' })
      }
    })
  }
}

/** Once a year: whoever has the app open sees no push, and finds it among the notices. */
async function remindOfBirthdays({ db, now, one }: Due): Promise<void> {
  const day = now.slice(0, 10)
  /** Nearer ones too: no server may have run on the seventh day before. */
  const days = daysFrom(addDays(day, 1), 1, birthdayAhead)
  const birthday = sql<string>`substr(partner.birthday, 6)`
  const people = await db
    .selectFrom('notify_settings')
    .innerJoin('pair_member as own', 'own.user_id', 'notify_settings.user_id')
    .innerJoin('pair_member as other', 'other.pair_id', 'own.pair_id')
    .innerJoin('user as partner', 'partner.id', 'other.user_id')
    .select(['own.user_id', 'partner.nickname', birthday.as('birthday')])
    .where('notify_settings.enable', '=', 1)
    .where('notify_settings.birthday', '=', 1)
    .where('own.ended_at', 'is', null)
    .whereRef('other.user_id', '!=', 'own.user_id')
    .where(birthday, 'in', days.flatMap(birthdaysOn))
    .execute()
  for (const { user_id, nickname, birthday } of people) {
    const comingDay = days.find((day) => birthdaysOn(day).includes(birthday)) ?? ''
    await one(`user ${user_id}`, async (change, tell) => {
      if (!(await markReminded(change, { user_id, kind: 'birthday', day: comingDay }))) return
      const title = '生日提醒'
      const text = `再过${daysBetween(day, comingDay)}天就是${nickname}的生日啦，准备个惊喜吧~`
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
