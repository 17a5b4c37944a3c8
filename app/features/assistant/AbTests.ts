import { getLogger } from '../../core/log'
import { single } from '../../core/single'
import { decideExperiment, readExperimentFilterResult, readExperimentValue } from '../../net/experiments'
import { userService } from '../account/UserService'

const day = 24 * 60 * 60 * 1000
const log = getLogger('AbTests')

interface Experiment {
  name: string
  variantKey: string
}

/** One experiment for those who have just registered, and one for those who have been there for a week. */
interface Question {
  newcomers: Experiment
  regulars: Experiment
}

const taskCards: Question = {
  newcomers: { name: 'fenmo_renwu1_new', variantKey: 'renwu_kapian' },
  regulars: { name: 'fenmo_renwu1_old', variantKey: 'renwu_kapian_regular' },
}
const turningTasks: Question = {
  newcomers: { name: 'fenmo_renwu2_new', variantKey: 'renwu_fanpai_new' },
  regulars: { name: 'fenmo_renwu2_old', variantKey: 'renwu_fanpai_old' },
}

/** The app's own questions about its experiments. */
export class AbTests {
  private lastQuestion: Promise<unknown> = Promise.resolve()

  /** Within a day; false while nobody knows. */
  isNewlyRegistered(): boolean {
    const registered = userService().userCreatedAt()
    return registered !== null && registered.getTime() + day > Date.now()
  }

  private isRegular(): boolean {
    const registered = userService().userCreatedAt()
    return registered !== null && registered.getTime() + 7 * day < Date.now()
  }

  /** Whether the assistant's tasks are compact rows. */
  readonly isInTaskCardExperiment = () => this.ask(taskCards)

  /** Whether they turn over as cards. */
  readonly isInAssistantTaskExperiment = () => this.ask(turningTasks)

  /** One question after the other. */
  private ask(question: Question): Promise<boolean> {
    const answer = this.lastQuestion.then(() => this.isInC(question))
    this.lastQuestion = answer.catch(() => {})
    return answer
  }

  private async isInC({ newcomers, regulars }: Question): Promise<boolean> {
    const userId = String(userService().currentUserId() ?? '')
    const isMeant = ({ name, variantKey }: Experiment, filter: () => boolean) =>
      readExperimentFilterResult(async () => filter(), name, variantKey, userId)
    const variantOf = async ({ name, variantKey }: Experiment) =>
      readExperimentValue('', await decideExperiment(name, variantKey, userId))

    if (await isMeant(newcomers, () => this.isNewlyRegistered())) {
      const value = await variantOf(newcomers)
      log.info(`new register user assistant exp1 result: ${value}`)
      return value === 'C'
    }
    if (!(await isMeant(regulars, () => this.isRegular()))) {
      log.info('not hit assistant exp1')
      return false
    }
    const value = await variantOf(regulars)
    log.info(`old user assistant exp1 result: ${value}`)
    return value === 'C'
  }
}

export const abTests = single(() => new AbTests())
