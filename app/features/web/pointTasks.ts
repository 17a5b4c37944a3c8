import { enumeration } from '../../../shared/enumeration'
import { type JsonObject, readJsonString } from '../../../shared/json'
import { appEventBus } from '../../core/AppEventBus'
import { pause } from '../../core/pause'
import { appRouter } from '../../core/router'
import { showToast } from '../../ui/toast'
import { userService } from '../account/UserService'
import { ADScenarioEnum } from '../ad/ADScenarioEnum'
import { adHelper } from '../ad/AdHelper'
import { showRewardedAd } from '../ad/showRewardedAd'
import { trackManageManualShow } from '../bill/entry/trackManageManualShow'
import { BottomNavigatorType } from '../home/BottomNavigatorType'
import { SwitchHomeTabEvent } from '../home/events'
import { openPartnerMatch } from '../match/openPartnerMatch'

/** What a task on the points page sends a person to do, by its number there. */
const PointTaskEvent = enumeration('PointTaskEvent', {
  match: { number: 0 },
  goToBill: { number: 1 },
  save: { number: 2 },
  watchViedo: { number: 3 },
  createVault: { number: 4 },
})

const source = '任务积分'
/** The home page comes in first. */
const homeMove = 500

/** Answers what the points page is told once the task is under way. */
export async function startPointTask(params: JsonObject): Promise<JsonObject> {
  const { redirect } = params
  switch (redirect) {
    case PointTaskEvent.match.number:
      await findPartner(source)
      return {}
    case PointTaskEvent.goToBill.number:
      await withPartner(() => {
        trackManageManualShow(source)
        void appRouter().push('/bill')
      })
      return {}
    case PointTaskEvent.save.number:
      await withPartner(async () => {
        await appRouter().go('/home')
        appEventBus().fireEvent(new SwitchHomeTabEvent(BottomNavigatorType.wish))
      })
      return {}
    case PointTaskEvent.watchViedo.number: {
      const isDaily = readJsonString(params, 'from') === 'daily'
      return watchVideo(isDaily ? ADScenarioEnum.daylyTask : ADScenarioEnum.newUserBenefits)
    }
    case PointTaskEvent.createVault.number:
      await withPartner(() => void appRouter().push('/vault', { from: '任务积分页' }))
      return {}
    default:
      throw new RangeError(`no point task has the number ${redirect}`)
  }
}

export async function watchVideo(scenario: ADScenarioEnum): Promise<JsonObject> {
  const res = await showRewardedAd(adHelper().rewardedPointsScene, scenario)
  if (res === 2) showToast('视频获取失败')
  return { res }
}

async function withPartner(task: () => unknown): Promise<void> {
  await (userService().isMatched() ? task() : findPartner())
}

async function findPartner(from?: string): Promise<void> {
  await appRouter().go('/home')
  await pause(homeMove)
  void openPartnerMatch(from)
}
