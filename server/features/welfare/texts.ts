const linesOf = (...lines: string[]) => lines.join('\n')

/** What the app tells of rewards, as online parameters. */
export const rewardTexts = {
  welfare_center_rule: linesOf(
    '1. 每期活动中，看完一个广告算完成一次任务。次数多的人排名靠前；次数相同，先达到的人在前。',
    '2. 一期结束后按排名瓜分奖池：名次越靠前，分得越多。分到的钱直接进入“我的收益”。',
    '3. 提现前要绑定支付宝账号，每个账号1个月内最多绑定两次。',
    '4. 提现申请提交后，预计24小时内到账。',
  ),
  earning_description: linesOf(
    '金币和现金来自看广告等任务，现金也来自瓜分奖池。',
    '提现和兑换会记为减少。',
    '这里只显示最近30天的明细，更早的收益仍然算在余额里。',
  ),
}
