import type { FeedbackResourceModel, SopFileType } from '../../../shared/records/feedback'
import type { AppRouter } from '../../core/router'
import { single } from '../../core/single'

/** A picture or video that somebody has picked for a report. */
export interface FeedbackDraftFile {
  file: File
  /** Of a video. */
  thumbnail: Blob | null
  fileType: SopFileType
  /** Where the phone keeps it, once it belongs to a draft. */
  path?: string
}

/** Pairs a photo with the picture that shows it small. */
export const photoTagOf = (media: FeedbackDraftFile | FeedbackResourceModel): string =>
  'url' in media ? media.url : `${media.file.name} ${media.file.size}`

/** What the app decides for help and feedback. Everything else they take from its services, as other rooms do. */
export interface SopHostConfig {
  /** As many as still fit. */
  pickMedia?(mostFiles: number): Promise<FeedbackDraftFile[]>
  currentUserId?(): string | null
  previewMedia?(media: FeedbackDraftFile | FeedbackResourceModel): unknown
  uploadMaxSizeMb: number
  /** Where the way back from a report ends, when it didn't begin at the questions. */
  homeRoute: string
  /** Of whose pages that way leads. */
  navigatorContext?(): AppRouter
}

const given = single((): { config: SopHostConfig } => ({
  config: { uploadMaxSizeMb: 200, homeRoute: '/home' },
}))

export const sopConfig = (): SopHostConfig => given().config

/** Once, at the start. */
export function setSopConfig(config: SopHostConfig): void {
  given().config = config
}
