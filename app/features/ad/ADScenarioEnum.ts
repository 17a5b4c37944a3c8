import { enumeration, type MemberOf } from '../../../shared/enumeration'

/** What a rewarded video is watched for. */
export const ADScenarioEnum = enumeration('ADScenarioEnum', {
  hatch: { label: '破壳任务' },
  mood: { label: '小管家心情值' },
  satiety: { label: '小管家饱腹值' },
  pointSign: { label: '积分_连续签到' },
  newUserBenefits: { label: '积分_新人福利' },
  daylyTask: { label: '积分_每日任务' },
  welfareHome: { position: 7, label: '网赚_福利任务' },
  welfareSign: { position: 8, label: '网赚_新人签到' },
  habitChanllege: { position: 9, label: '习惯养成挑战_任务' },
  welfareAdTask: { position: 11, label: '网赚_看广告完成任务' },
})
export type ADScenarioEnum = MemberOf<typeof ADScenarioEnum>
