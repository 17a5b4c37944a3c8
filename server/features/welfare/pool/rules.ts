import type { CashPoolSettings } from '../../../core/settingsFile/cashPoolSettings'

/**
 * What each place gets, the first one first. With n people, place p weighs n + 1 - p. What is left of the cents goes to
 * the first place, so that nothing is.
 */
export function sharesOf(total: number, people: number): number[] {
  const weights = (people * (people + 1)) / 2
  const shares: number[] = []
  let left = total
  for (let weight = people; weight > 0; weight -= 1) {
    const share = Math.floor((total * weight) / weights)
    shares.push(share)
    left -= share
  }
  if (shares[0] !== undefined) shares[0] += left
  return shares
}

/** The rules as the welfare centre shows them. */
export function cashPoolWords({ days, pauseDays, firstSum, perTask, tasksPerDay }: CashPoolSettings) {
  const yuan = (cents: number) => `${cents / 100}元`
  const pause = pauseDays > 0 ? `结束后休息${pauseDays}天，再开始下一期。` : '结束后马上开始下一期。'
  return {
    rule: [
      `每期瓜分活动持续${days}天，${pause}`,
      `每期奖池从${yuan(firstSum)}开始。完整看完一个广告就完成一个任务，奖池随之增加${yuan(perTask)}。每人每天最多完成${tasksPerDay}个任务。`,
      '完成的任务越多，排名越靠前；任务数相同时，先完成的人排在前面。',
      '活动结束时，奖池里的现金全部分给完成过任务的人，排名越靠前分得越多。',
      '瓜分到的现金自动存入“我的收益”，可以提现到支付宝。',
    ],
    division_dialog: {
      title: '预计可瓜分',
      content:
        '这是按当前奖池和排名估算的金额。\\n有人完成任务时，奖池和排名都会变化，估算的金额也随之变化。\\n最终金额以活动结束时的奖池和排名为准。',
    },
  }
}
