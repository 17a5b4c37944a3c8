import { type FeedbackResourceModel, SopFileType } from '../../shared/records/feedback'
import { appRouter } from '../core/router'
import { userService } from '../features/account/UserService'
import { type FeedbackDraftFile, photoTagOf, setSopConfig } from '../features/feedback/SopHostConfig'

/** What help and feedback use of the app. */
export function configureFeedbackHooks(): void {
  setSopConfig({
    pickMedia: pickFeedbackMedia,
    currentUserId: () => userService().currentUserId()?.toString() ?? null,
    previewMedia,
    uploadMaxSizeMb: 200,
    homeRoute: '/home',
    navigatorContext: appRouter,
  })
}

async function pickFeedbackMedia(maxCount: number): Promise<FeedbackDraftFile[]> {
  const { pickAlbumImages } = await import('../ui/photos/album')
  const explanation = '请前往打开存储权限,获取bug反馈'
  const picked = await pickAlbumImages({ explanation, maxCount, hasVideos: true })
  return picked.map(({ file, thumbnail = null }) => ({
    file,
    thumbnail,
    fileType: thumbnail ? SopFileType.video : SopFileType.image,
  }))
}

async function previewMedia(media: FeedbackDraftFile | FeedbackResourceModel): Promise<void> {
  const [isVideo, source] =
    'url' in media
      ? [media.type === SopFileType.video.name, media.url]
      : [media.fileType === SopFileType.video, media.file]
  if (!isVideo) {
    const photo = { source, tag: photoTagOf(media) }
    void appRouter().push('/photo_preview', { list: [photo], initIndex: 0 })
    return
  }
  const { showVideoDialog } = await import('../ui/videos/showVideoDialog')
  const address = typeof source === 'string' ? source : URL.createObjectURL(source)
  await showVideoDialog(address)
  if (address !== source) URL.revokeObjectURL(address)
}
