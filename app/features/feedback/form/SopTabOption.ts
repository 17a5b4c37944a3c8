import { SubmitType } from '../../../../shared/records/feedback'

/** What a form asks for. */
export interface SopTabOption {
  showTime: boolean
  showCategory: boolean
  kind: SubmitType
}

export const bugOption: SopTabOption = { showTime: true, showCategory: true, kind: SubmitType.bug }
export const feedbackOption: SopTabOption = {
  showTime: false,
  showCategory: false,
  kind: SubmitType.feedback,
}
