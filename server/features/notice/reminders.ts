import { addDays, daysInMonth, formatDate } from '../../../shared/dates'
import { usualReminder } from '../../../shared/records/notifySettings'
import type { Tell } from '../../core/Api'
import { bookOf } from '../../core/book'
import type { Change, Database } from '../../core/database'
import type { RemindedDayTable } from '../../core/schema'
import { takeOpenChallenges } from '../challenge/store'
import { push } from './push'
import { notify } from './store'

const birthdaysAt = '09:00'
const birthdayAhead = 7
const challengeAt = '20:00'

/** Sends the daily reminders, the birthdays and the open days of challenges that are due by a minute such as "2027-01-31 07:05", once a day each. */
export async function remind(change: Change, tell: Tell, now: string): Promise<void> {
  await remindOfBook(change, now)
  if (now.slice(11) >= birthdaysAt) await remindOfBirthdays(change, tell, now.slice(0, 10))
  if (now.slice(11) >= challengeAt) await remindOfChallenges(change, now.slice(0, 10))
}

async function remindOfBook(change: Change, now: string): Promise<void> {
  const [day = '', time = ''] = now.split(' ')
  const due = await change
    .selectFrom('notify_settings')
    .selectAll()
    .where('enable', '=', 1)
    .where('remind', '=', 1)
    .where('remind_at', '<=', time)
    .where('user_id', 'not in', remindedOn(change, 'daily', day))
    .orderBy('user_id')
    .execute()
  /** By default each partner reminds both. */
  const sent = new Set<string>()
  for (const { user_id, remind_user_id, remind_at, remind_text, reminded_until } of due) {
    if (`${day} ${remind_at}` <= reminded_until) continue
    await markReminded(change, { user_id, kind: 'daily', day })
    const { partner } = await bookOf(change, user_id)
    const both = [user_id, partner?.id]
    for (const person of both.includes(remind_user_id ?? 0) ? [remind_user_id] : both) {
      const text = remind_text || usualReminder
      const what = JSON.stringify([person, remind_at, text])
      if (!person || sent.has(what)) continue
      sent.add(what)
      await push(change, person, 'daily', { title: '记账提醒', text, route: '/home' })
    }
  }
}

/** Once a year: whoever has the app open sees no push, and finds it among the notices. */
async function remindOfBirthdays(change: Change, tell: Tell, day: string): Promise<void> {
  const comingDay = addDays(day, birthdayAhead)
  const due = await change
    .selectFrom('notify_settings')
    .innerJoin('pair_member as own', 'own.user_id', 'notify_settings.user_id')
    .innerJoin('pair_member as other', 'other.pair_id', 'own.pair_id')
    .innerJoin('user as partner', 'partner.id', 'other.user_id')
    .select(['own.user_id', 'partner.nickname'])
    .where('notify_settings.enable', '=', 1)
    .where('notify_settings.birthday', '=', 1)
    .where('own.ended_at', 'is', null)
    .whereRef('other.user_id', '!=', 'own.user_id')
    .where(({ fn, val }) => fn('substr', ['partner.birthday', val(6)]), 'in', birthdaysOn(comingDay))
    .where('own.user_id', 'not in', remindedOn(change, 'birthday', day))
    .execute()
  for (const { user_id, nickname } of due) {
    await markReminded(change, { user_id, kind: 'birthday', day })
    const title = '生日提醒'
    const text = `再过${birthdayAhead}天就是${nickname}的生日啦，准备个惊喜吧~`
    const route = '/mine/friendinfo'
    await push(change, user_id, 'birthday', { title, text, route })
    await notify(change, tell, { user_id, kind: 'system', title, content: text, route })
  }
}

async function remindOfChallenges(change: Change, day: string): Promise<void> {
  for (const userId of await takeOpenChallenges(change, day))
    await push(change, userId, 'check_in_challenge', {
      title: '打卡提醒',
      text: '今天的挑战还没有完成，来签到记一笔吧~',
      route: '/habit_challenge',
    })
}

/** As month and day. Who was born on 29 February has the 28th in other years. */
function birthdaysOn(day: string): string[] {
  const [year, month] = day.split('-').map(Number)
  const isLastOfFebruary = day.endsWith('-02-28') && daysInMonth(year ?? 0, month ?? 0) === 28
  return isLastOfFebruary ? ['02-28', '02-29'] : [day.slice(5)]
}

/** They matter on their own day. */
export async function forgetOldReminders(db: Database): Promise<void> {
  await db
    .deleteFrom('reminded_day')
    .where('day', '<', addDays(formatDate(new Date()), -1))
    .execute()
}

const remindedOn = (change: Change, kind: RemindedDayTable['kind'], day: string) =>
  change.selectFrom('reminded_day').select('user_id').where('kind', '=', kind).where('day', '=', day)

const markReminded = (change: Change, reminded: RemindedDayTable) =>
  change.insertInto('reminded_day').values(reminded).execute()
