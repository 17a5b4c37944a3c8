import { addDays, daysBetween } from '../../../shared/dates'
import { CheckInStatus, CheckInTaskStatus, CheckInTaskType } from '../../../shared/records/challenge'
import type { ChallengeDay, HabitChallenge } from '../../core/schema'

export const challengeLength = 365

type Days = Map<string, ChallengeDay>

export const dayOf = ({ start_day }: HabitChallenge, number: number) => addDays(start_day, number - 1)
export const lastDayOf = (challenge: HabitChallenge) => dayOf(challenge, challengeLength)

export function statusOf(day: ChallengeDay | undefined): CheckInStatus {
  if (!day) return CheckInStatus.uncompleted
  if (day.is_received) return CheckInStatus.received
  const isDone = day.is_made_up || (day.has_check_in && day.has_bill)
  return isDone ? CheckInStatus.completed : CheckInStatus.uncompleted
}

export const makeUpTimes = (days: Days) => [...days.values()].filter(({ is_made_up }) => is_made_up).length

/** As the app shows it. */
export function shownChallenge(challenge: HabitChallenge, days: Days, today: string, reward: number) {
  const records = Array.from({ length: challengeLength }, (_, index) => {
    const day = days.get(dayOf(challenge, index + 1))
    return { status: statusOf(day).position, viewed_count: day?.videos ?? 0 }
  })
  const done = days.get(today)
  const task = (type: CheckInTaskType, title: string, remark: string, isDone: number | undefined) => {
    const status = isDone ? CheckInTaskStatus.completed : CheckInTaskStatus.uncompleted
    return { task_type: type.value, title, remark, status: status.position }
  }
  return {
    id: challenge.id,
    check_in_times: records.filter(({ status }) => status !== CheckInStatus.uncompleted.position).length,
    // It counts on after the end, or the last day would stay that of today.
    current_number: daysBetween(challenge.start_day, today) + 1,
    start_date: challenge.start_day,
    end_date: lastDayOf(challenge),
    make_up_times: makeUpTimes(days),
    remain_days: Math.max(0, daysBetween(today, lastDayOf(challenge))),
    reward,
    total_days: challengeLength,
    check_in_records: records,
    tasks: [
      task(CheckInTaskType.checkIn, '每日签到', '点一下，今天也来报到', done?.has_check_in),
      task(CheckInTaskType.account, '记一笔账', '亲手记下今天的一笔收支', done?.has_bill),
    ],
  }
}

/** An online parameter. */
export const challengeRules = {
  habit_challenge_rule: [
    '1. 挑战从第一次打开本页的那天开始，共365天，每人一次。',
    '2. 每天完成签到和记账两个任务，当天就算打卡成功。记账要在当天亲手记一笔，定时自动记的账单不算。',
    '3. 打卡后删除账单，打卡不变。',
    '4. 错过的日子，可以在挑战结束前看视频补签，每天一个视频。',
    '5. 365天全部打卡成功，就能获得页面上显示的现金奖励。奖励由人工发放：完成后页面会出现“联系客服”，之后随时可以领取。',
    '6. 到期没有完成全部打卡，挑战失败。',
  ].join('\n'),
}
