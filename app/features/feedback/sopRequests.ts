import {
  FaqGroupListModel,
  FeedbackBizModel,
  FeedbackRecordModel,
  type FeedbackResourceModel,
  SopFileType,
} from '../../../shared/records/feedback'
import { generateCompactUuid } from '../../../shared/records/message'
import { getLogger } from '../../core/log'
import { manifestValue } from '../../core/manifest'
import { packageText } from '../../core/texts/packageTexts'
import { deviceInfoMap } from '../../host/device'
import type { ApiResponse } from '../../net/ApiResponse'
import { apiGet, apiGetList, apiPost, type RequestOptions } from '../../net/apiRequest'
import { FileType } from '../../net/upload/FileType'
import { uploadFile } from '../../net/uploadFile'
import { showToast } from '../../ui/toast'
import { removeFeedbackDraft } from './feedbackDraft'
import { type FeedbackDraftFile, sopConfig } from './SopHostConfig'
import { sopStore, sopUserId } from './SopStore'

const sop = { bizType: 'sop' }
const biz = () => manifestValue('sop/biz')
const appVersion = () => String(deviceInfoMap().appv ?? '')

export function loadFaqGroups(options: RequestOptions): Promise<ApiResponse<FaqGroupListModel>> {
  const query = { biz: biz(), version: appVersion() }
  return apiGet('/feedback/question', FaqGroupListModel, query, { ...sop, ...options })
}

/** Asked for once, and again as long as there are none. */
export async function loadFeedbackCategories(): Promise<FeedbackBizModel[]> {
  const store = sopStore()
  if (store.categoriesCache.length === 0) {
    const reply = await apiGetList(`/bug/${biz()}/category`, FeedbackBizModel, sop)
    store.categoriesCache = reply.dataOnSuccess ?? []
  }
  return store.categoriesCache
}

/** What this person has sent, with the answers. */
export function loadFeedbackRecords(options: RequestOptions): Promise<ApiResponse<FeedbackRecordModel[]>> {
  const path = `/bug/${biz()}/${sopUserId()}/record`
  return apiGetList(path, FeedbackRecordModel, { ...sop, ...options })
}

export interface Submission {
  desc: string
  /** The name of a `SubmitType`. */
  feedback_type: string
  resources?: FeedbackResourceModel[]
  date?: string
  category?: string
}

/** False when the server doesn't have it; the person was told why. The same `requestId` makes one report. */
export async function submitFeedback(submission: Submission, requestId: string): Promise<boolean> {
  sopStore().currentKind = submission.feedback_type
  const { brand = '', model = '' } = deviceInfoMap()
  const body = {
    biz: biz(),
    user_id: sopUserId(),
    ...submission,
    version: appVersion(),
    mobile: `${brand}--${model}`,
  }
  const { isSuccess } = await apiPost('/bug/submit', body, null, { ...sop, requestId })
  if (isSuccess) removeFeedbackDraft(submission.feedback_type)
  return isSuccess
}

/** Without an ending: the uploader knows it. Whoever has the address can open the file, so that nobody may guess it. */
const feedbackFileKey = () => `mx_sop/${biz()}/${sopUserId()}/${Date.now()}_${generateCompactUuid()}`

/** Nothing when it didn't arrive; `tell` hears why. */
export async function uploadFeedbackFile({
  file,
  fileType,
}: FeedbackDraftFile): Promise<FeedbackResourceModel | null> {
  const isVideo = fileType === SopFileType.video
  const { url, error } = await uploadFile(file, {
    kind: isVideo ? FileType.video : FileType.image,
    maxSizeMb: sopConfig().uploadMaxSizeMb,
    pathBuilder: feedbackFileKey,
  })
  if (url === null) showToast(error || packageText('mx_sop', 'sopUploadErrorTips'))
  else getLogger('mx_sop').info('上传成功')
  return url === null ? null : { url, type: fileType.name }
}
