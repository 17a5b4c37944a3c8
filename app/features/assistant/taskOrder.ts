import { AssistantStatus, type AssistantTaskModel } from '../../../shared/records/assistant'

type Tasks = readonly AssistantTaskModel[]

export const isTaskUncompleted = ({ status }: AssistantTaskModel) => status === AssistantStatus.uncompleted
export const isTaskCompleted = ({ status }: AssistantTaskModel) => status === AssistantStatus.completed
export const isTaskReceived = ({ status }: AssistantTaskModel) => status === AssistantStatus.received

export const compareByOrder = (one: AssistantTaskModel, other: AssistantTaskModel) => one.sort - other.sort

/** The order of the page: what was collected, then the rest as it came. */
export function orderReceivedFirst(tasks: Tasks): AssistantTaskModel[] {
  return [
    ...tasks.filter(isTaskReceived).sort(compareByOrder),
    ...tasks.filter((task) => !isTaskReceived(task)),
  ]
}

/** Where tasks will stand once what was done is collected. */
export function orderForReveal(tasks: Tasks): AssistantTaskModel[] {
  return [
    ...tasks.filter(isTaskReceived).sort(compareByOrder),
    ...tasks.filter(isTaskCompleted).sort(compareByOrder),
    ...tasks.filter(isTaskUncompleted),
  ]
}
